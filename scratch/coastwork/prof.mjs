/*
 * Prints the 25 functions with the most self time, in seconds, from the largest CPU profile in the
 * folder.
 */
import { readFileSync, readdirSync } from 'node:fs';
const f = readdirSync('/tmp/coastwork/prof').filter(x=>x.endsWith('.cpuprofile')).map(x=>[x,readFileSync('/tmp/coastwork/prof/'+x).length]).sort((a,b)=>b[1]-a[1])[0][0];
const p = JSON.parse(readFileSync('/tmp/coastwork/prof/'+f)); const self = new Map(); const byId = new Map(p.nodes.map(n=>[n.id,n]));
// A sample names the node on top of the stack, so its time goes to that function and not to its
// callers. Nodes for the same function reached by different calls add up under one key.
p.samples.forEach((id,i)=>{const n=byId.get(id).callFrame; const k=n.functionName+' '+n.url.split('/').slice(-2).join('/')+':'+n.lineNumber; self.set(k,(self.get(k)??0)+p.timeDeltas[i]/1e6)});
console.log([...self].sort((a,b)=>b[1]-a[1]).slice(0,25).map(([k,t])=>t.toFixed(1)+' '+k).join('\n'));
