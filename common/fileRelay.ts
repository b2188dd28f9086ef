/** Path of the host that downloads a file for the page from the URL in the query's `address`. */
export const FILE_RELAY_PATH = '/relay-file';
