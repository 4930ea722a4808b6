/** The response does not belong to an authorisation started by this page. */
export const STATE_MISMATCH = '微信登录失败，授权状态无效，请重试';
