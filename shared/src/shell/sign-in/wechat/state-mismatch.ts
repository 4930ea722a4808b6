/** The answer belongs to no authorisation that this page has begun. */
export const STATE_MISMATCH = '微信登录失败，授权状态无效，请重试';
