/** The service's numbers for why something about a knowledge base was refused. */
export const KB_CODE_INVALID_URL = 52131;
export const KB_ERROR_CODE_BUILD_IN_PROGRESS = 52132;
export const KB_CODE_UNAVAILABLE = 52136;
/** The account has another web site; `details.boundUrl` names it. */
export const KB_ERROR_CODE_BINDING_SITE_MISMATCH = 52138;
export const KB_CODE_NO_TENANT = 52141;
/** `details` may carry `quota`, `resetsAt` and `nextAvailableAt`. */
export const KB_CODE_REBUILD_LIMIT = 52146;
/** The site failed a moment ago: `details.retryAfterSeconds`. */
export const KB_CODE_REBUILD_COOLDOWN = 52147;
/** On a build; `details.skipped` lists the sites. The same number refuses a single site: `identityRejected`. */
export const KB_ERROR_CODE_ALL_SITES_FAILED = 52159;
export const KB_CODE_ACCESS_DENIED = 21001;

export const KB_SITE_ERROR_CODES = {
  limit: 52156,
  duplicate: 52157,
  unreachable: 52158,
  identityRejected: 52159,
  /** `details` carries `confirmToken` and `evidence`. */
  needsConfirm: 52160,
  verifyUnavailable: 52161,
  baselinePending: 52162,
  notRegistered: 52163,
} as const;
