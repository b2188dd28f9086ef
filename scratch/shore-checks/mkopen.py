import re, json, math
s=open('/tmp/shore/base/common/land/openings.ts').read()
t=re.search(r'const OPENINGS = `([^`]*)`',s).group(1).strip().split('\n')
out=[]
for row in t:
    n,k,l=row.split(' | '); p=[tuple(map(float,q.split())) for q in l.split(', ')]
    a,b=p[0],p[-1]; c=math.cos(math.radians(a[0])); dy=b[0]-a[0]; dx=(b[1]-a[1])*c; L=math.hypot(dx,dy)
    for d in (0.4,0.9):
        m=((a[0]+b[0])/2,(a[1]+b[1])/2); ny,nx=dx/L*d/60,-dy/L*d/60/c
        out.append({'name':n,'kind':k,'d':d,'a':[m[0]+ny,m[1]+nx],'b':[m[0]-ny,m[1]-nx]})
json.dump(out,open('/tmp/shore/open.json','w')); print(len(out))
