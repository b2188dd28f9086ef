# points on both sides of every wall of the old table
import re, json, math
s=open('/tmp/shore/base/common/land/dangers.ts').read()
t=re.search(r'const WALLS = `([^`]*)`',s).group(1).strip().split('\n')
out=[]
for row in t:
    k,n,l=row.split(' | '); p=[tuple(map(float,q.split())) for q in l.split(', ')]
    for i,(a,b) in enumerate(zip(p,p[1:])):
        c=math.cos(math.radians(a[0])); dy=b[0]-a[0]; dx=(b[1]-a[1])*c; L=math.hypot(dx,dy); 
        if L==0: continue
        for d in (0.25,0.6):
            m=((a[0]+b[0])/2,(a[1]+b[1])/2); ny,nx=dx/L*d/60,-dy/L*d/60/c
            out.append({'name':n,'kind':k,'leg':i,'d':d,'a':[m[0]+ny,m[1]+nx],'b':[m[0]-ny,m[1]-nx]})
json.dump(out,open('/tmp/shore/slip.json','w')); print(len(out))
