/** Marks and invisible letters in a row; no script has as many on one letter. */
const RUN = /[\p{M}\p{Cf}]{500}(?=[\p{M}\p{Cf}])/gu;
/** The same in JSON, where a letter may be written as its number. */
const RUN_IN_JSON = /(?:[\p{M}\p{Cf}]|\\u[\da-f]{4}){500}/iu;

/**
 * Puts the marks beyond 500 on dotted circles. The time that browsers need for the marks of one letter grows with the square of
 * their number, so 100,000 freeze the window.
 */
export const limitMarks = (text: string): string => text.replace(RUN, '$&\u25cc');

/** Parses the service's JSON, whose texts may come from strangers. */
export const parseForeignJson = (json: string): unknown =>
  JSON.parse(
    json,
    RUN_IN_JSON.test(json)
      ? (_name, value: unknown) => (typeof value === 'string' ? limitMarks(value) : value)
      : undefined,
  );
