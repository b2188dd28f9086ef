/** Endpoint of the host that downloads a file for the page. The query's `address` is the file's URL. */
export const FILE_RELAY_PATH = '/relay-file';
