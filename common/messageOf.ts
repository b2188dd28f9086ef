/** Message of a caught value, which needn't be an `Error`. */
export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
