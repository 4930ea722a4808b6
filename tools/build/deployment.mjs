// @ts-check
/** Inserts a deployment's settings into the client page, before its first script. */

/** @param {string} html @param {Record<string, string | undefined>} settings */
export function withDeployment(html, settings) {
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c');
  return html.replace(
    /<script type="application\/json" id="deployment">[^<]*<\/script>/,
    () => `<script type="application/json" id="deployment">${json}</script>`,
  );
}

/**
 * The settings of a client that uses the local service.
 * @param {string} origin for example http://127.0.0.1:4000
 * @param {string} [world] the service's world for this client
 * @returns {Record<string, string>}
 */
export function localDeployment(origin, world = 'local') {
  const base = `${origin}/w/${world}`;
  return {
    SSE_BASE_URL: `${base}/web`,
    SUPABASE_URL: `${base}/functions/v1`,
    SUPABASE_ANON_KEY: 'local.anonymous.key',
    DOMAIN: base,
    WECHAT_APP_ID: 'wx0000000000000001',
    WECHAT_APP_ID_WEB: 'wx0000000000000002',
    WECHAT_AUTHORIZE_URL: `${base}/wechat/qrconnect`,
    BIND_PHONE_PASSWORD_LOGIN_BYPASS_EMAILS: 'password@lance.example',
    ANDROID_APP_QA_CODE_PATH: `${base}/install/image/uzo-qrcode.jpg`,
    ANDROID_APP_DOWNLOAD_URL: `${base}/install/lance.apk`,
    IOS_APP_STORE_ID: '1000000001',
    DESKTOP_WINDOWS_DOWNLOAD_URL: `${base}/install/lance.exe`,
    DESKTOP_MAC_APPLE_DOWNLOAD_URL: `${base}/install/lance-arm64.dmg`,
    DESKTOP_MAC_INTEL_DOWNLOAD_URL: `${base}/install/lance-x64.dmg`,
    FEEDBACK_FORM_URL: `${base}/forms/feedback`,
    INVITATION_WIKI_URL: `${base}/wiki/invitation`,
    OLD_USER_QUESTIONNAIRE_URL: `${base}/forms/old-user`,
    NEW_USER_QUESTIONNAIRE_URL: `${base}/forms/new-user`,
    HELP_URL: `${base}/blog/help`,
    OUTREACH_HELP_URL: `${base}/blog/outreach`,
    FLAG_IMAGE_URL: base,
  };
}
