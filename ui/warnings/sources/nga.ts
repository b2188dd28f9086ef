/*
 * Turns the response of the American service into the app's warnings: the schema checks the
 * response, then each record becomes one warning. Missing or null fields pass the check and get
 * substitutes in the mapping, so a sparse record doesn't reject the whole list.
 */
import * as v from 'valibot';
import { navWarning } from '../inForce/navWarning';

/**
 * The year 2026 passes as a number or as text, and both give the same key.
 */
const textOrNumber = v.optional(v.nullable(v.union([v.string(), v.number()])));
const NgaWarning = v.object({
  text: v.optional(v.nullable(v.string())),
  navArea: textOrNumber,
  msgYear: textOrNumber,
  msgNumber: textOrNumber,
  issueDate: v.optional(v.nullable(v.string())),
  cancelDate: v.optional(v.nullable(v.string())),
});
type NgaWarning = v.InferOutput<typeof NgaWarning>;

/** Reads the records of the American list (NGA). */
export const parseNgaWarnings = (records: readonly NgaWarning[]) =>
  records.map(({ text, navArea, msgYear, msgNumber, issueDate, cancelDate }) => {
    // With number 12 and no year this is "12/", while the key has 0 for the year.
    const messageNumber = `${msgNumber ?? ''}/${msgYear ?? ''}`;
    return navWarning({
      source: 'nga',
      key: `${navArea ?? 'X'}-${msgYear ?? 0}-${msgNumber ?? 0}`,
      title: `NAVAREA ${navArea ?? '?'} ${messageNumber}`,
      description: text ?? '',
      dateIssued: issueDate ?? '',
      ...(cancelDate && { dateExpires: cancelDate }),
      ...(navArea && { navArea: String(navArea) }),
      messageNumber,
    });
  });

/** Checks and parses the response of the American service. */
export const NgaWarnings = v.pipe(
  v.object({ 'broadcast-warn': v.array(NgaWarning) }),
  v.transform((response) => parseNgaWarnings(response['broadcast-warn'])),
);
