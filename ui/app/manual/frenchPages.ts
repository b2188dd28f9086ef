/** The pages of the French manual, by path. Each lies in the folder of the feature that it describes. */
export const pages = import.meta.glob<string>('./*/manual/*.fr.md', {
  base: '../../',
  query: '?raw',
  import: 'default',
  eager: true,
});
