/** Storage keys; the storage manager adds the product prefix and the namespace. */
export const STORAGE_KEYS = {
  AUTH: {
    ACCESS_TOKEN: 'access_token',
    REFRESH_TOKEN: 'refresh_token',
    USER_ID: 'user_id',
    EXPIRES_AT: 'expires_at',
  },
  USER: { PREFERENCES: 'user.preferences', SETTINGS: 'user.settings' },
  APP: {
    SIDEBAR_VISIBLE: 'app.sidebar_visible',
    THEME: 'app.theme',
    LANGUAGE: 'app.language',
    TRANSLATE_ENABLED: 'app.translate_enabled',
    IS_FIRST_ACCESS: 'app.is_first_access',
    MESSAGE_NOTIFICATION_ENABLED: 'app.message_notification_enabled',
  },
  CACHE: {
    API_RESPONSE: 'cache.api_response',
    USER_DATA: 'cache.user_data',
    REPORT_DATA: 'cache.report_data',
  },
} as const;

export const STORAGE_NAMESPACES = {
  AUTH: 'auth',
  USER: 'user',
  APP: 'app',
  CACHE: 'cache',
  TEMP: 'temp',
  DRAFT: 'draft',
} as const;
