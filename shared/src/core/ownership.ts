export type UserId = string | number | null | undefined;

export const isMissingId = (id: UserId): boolean => id === null || id === undefined || id === '';
/** The service writes the same id as a number and as a text. */
export const sameId = (a: UserId, b: UserId): boolean =>
  !isMissingId(a) && !isMissingId(b) && String(a) === String(b);

/**
 * Somebody else's: an administrator sees it, but much can only be done by its owner, or with what is the owner's. A record that
 * names nobody is not.
 */
export const belongsToAnother = (record: { user_id?: UserId } | undefined, userId: UserId): boolean =>
  !isMissingId(record?.user_id) && !isMissingId(userId) && !sameId(record?.user_id, userId);
