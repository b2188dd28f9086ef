/** Where the host fetches a file of another server for the page: the address stands in `address`. */
export const FILE_RELAY_PATH = '/relay-file';
