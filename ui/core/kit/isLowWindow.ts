/** Whether a tall panel would hide what it speaks of on the chart, and better waits folded. */
export const isLowWindow = () => window.innerHeight < 800;
