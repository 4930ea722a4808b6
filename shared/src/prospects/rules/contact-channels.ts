/** Reasons for refusing a request for a contact's number, or the check with WhatsApp. */
const CONTACT_CHANNEL_ERROR_CODES = {
  companyNotFound: 50004,
  contactNotFound: 50014,
  phoneMissing: 50023,
  phoneNoResult: 50024,
  whatsappUnavailable: 50025,
  phoneRevealUnavailable: 50026,
  insufficientPoints: 40001,
} as const;

const TEXTS: Readonly<Record<number, string>> = {
  [CONTACT_CHANNEL_ERROR_CODES.companyNotFound]: '这条潜客不存在，可能已被删除，刷新后再试',
  [CONTACT_CHANNEL_ERROR_CODES.contactNotFound]: '没找到这条联系人，刷新后再试',
  [CONTACT_CHANNEL_ERROR_CODES.phoneMissing]: '这个联系人还没有手机号，先获取手机号',
  [CONTACT_CHANNEL_ERROR_CODES.phoneNoResult]: '该联系人没有公开直拨数据，可以换下一位',
  [CONTACT_CHANNEL_ERROR_CODES.whatsappUnavailable]: '校验服务暂时不可用，稍后再试',
  [CONTACT_CHANNEL_ERROR_CODES.phoneRevealUnavailable]: '手机号揭示服务未授权（Apollo 接口权限），本次未扣费',
};

const KNOWN: ReadonlySet<unknown> = new Set(Object.values(CONTACT_CHANNEL_ERROR_CODES));
export const isContactChannelCode = (code: unknown): boolean => KNOWN.has(code);

/** @param topUpText how the user can get more points */
export function contactChannelErrorText(
  code: number | undefined,
  fallback = '操作失败，请稍后重试',
  topUpText = '充值',
): string {
  if (code === CONTACT_CHANNEL_ERROR_CODES.insufficientPoints)
    return `小鱼干不足，${topUpText}后再获取手机号`;
  return (code !== undefined && TEXTS[code]) || fallback;
}

export type ContactWhatsappState = 'confirmed' | 'not_registered' | 'unknown';

export const contactWhatsappState = (has_whatsapp: unknown): ContactWhatsappState =>
  has_whatsapp === true ? 'confirmed' : has_whatsapp === false ? 'not_registered' : 'unknown';

const WHATSAPP_LABELS: Readonly<Record<ContactWhatsappState, string>> = {
  confirmed: '已验证 WhatsApp',
  not_registered: '该号码未注册 WhatsApp',
  unknown: '校验未确认',
};
export const contactWhatsappLabel = (state: ContactWhatsappState): string => WHATSAPP_LABELS[state];
