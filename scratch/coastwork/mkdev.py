import re
s=open('/work/coast/tools/land.ts').read()
a=s.index("const trueLand = await landByTiles("); b=s.index("});",a)+4
s=s[:a]+"""const get = (name: string): Float64Array[] => {
  const l = readFileSync(`/tmp/coastwork/${name}.len`); const lengths = new Uint32Array(l.buffer.slice(l.byteOffset, l.byteOffset + l.length));
  const b = readFileSync(`/tmp/coastwork/${name}.pts`); const all = new Float64Array(b.buffer.slice(b.byteOffset, b.byteOffset + b.length));
  let at = 0; return Array.from(lengths, (n) => { at += n; return all.subarray(at - n, at); });
};
const t0 = Date.now(); const tick = (w: string) => console.log(((Date.now() - t0) / 1000).toFixed(0), w);
const trueLand = joinedAtSeams(get(process.env.TILES!).map((shore) => { const path: Path = []; for (let i = 0; i < shore.length; i += 2) path.push({ x: shore[i]!, y: shore[i + 1]! }); return path; }));
tick('joined');
"""+s[b:]
s=s.replace("const simplified = shoreSimplifier(shores);","tick('shores');\nconst simplified = shoreSimplifier(shores);\ntick('widths');")
s=s.replace("basins.forEach(refineAround);","basins.forEach(refineAround);\ntick('basins');")
s=s.replace("const filled = closedWaters(land)","tick('land');\nconst filled = closedWaters(land)")
s=s.replace("const RESULT = 'data/land.bin';","const RESULT = process.env.RESULT!;")
s=s.replace("import { inStrips } from './land/strips';","import { inStrips, joinedAtSeams } from './land/strips';")
s=re.sub(r"from '\./land/",r"from '/work/coast/tools/land/",s)
s=re.sub(r"from '\.\./",r"from '/work/coast/",s)
open('/tmp/coastwork/devland.ts','w').write(s)
