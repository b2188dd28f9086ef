/** The pages of the English manual, by path. Each lies in the folder of the feature that it describes. */
export const pages = import.meta.glob<string>('./*/manual/*.en.md', {
  base: '../../',
  query: '?raw',
  import: 'default',
  eager: true,
});
