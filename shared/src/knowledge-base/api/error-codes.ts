/** The service's error codes for knowledge bases. */
export const KB_CODE_INVALID_URL = 52131;
export const KB_ERROR_CODE_BUILD_IN_PROGRESS = 52132;
export const KB_CODE_UNAVAILABLE = 52136;
/** The account is bound to another web site; `details.boundUrl` names it. */
export const KB_ERROR_CODE_BINDING_SITE_MISMATCH = 52138;
export const KB_CODE_NO_TENANT = 52141;
/** `details` may contain `quota`, `resetsAt` and `nextAvailableAt`. */
export const KB_CODE_REBUILD_LIMIT = 52146;
/** The site failed recently; `details.retryAfterSeconds` is the time to wait. */
export const KB_CODE_REBUILD_COOLDOWN = 52147;
/** For a build; `details.skipped` lists the sites. For a single site the same code means `identityRejected`. */
export const KB_ERROR_CODE_ALL_SITES_FAILED = 52159;
export const KB_CODE_ACCESS_DENIED = 21001;

export const KB_SITE_ERROR_CODES = {
  limit: 52156,
  duplicate: 52157,
  unreachable: 52158,
  identityRejected: 52159,
  /** `details` contains `confirmToken` and `evidence`. */
  needsConfirm: 52160,
  verifyUnavailable: 52161,
  baselinePending: 52162,
  notRegistered: 52163,
} as const;
