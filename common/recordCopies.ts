/**
 * Path of the host's copies of large records. "/copies/KIND" lists their ids, and "/copies/KIND/ID" is one of them, to be read,
 * written or deleted.
 */
export const COPIES_PATH = '/copies/';
