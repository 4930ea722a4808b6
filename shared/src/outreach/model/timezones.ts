export const DEFAULT_TIMEZONE = 'Asia/Shanghai';

/** A time zone that can be selected for an assistant. Labels ignore daylight saving time. */
interface OutreachTimezoneOption {
  group: string;
  label: string;
  value: string;
}

const ZONES: Record<string, readonly (readonly [label: string, value: string])[]> = {
  北美洲: [
    ['UTC-8 洛杉矶', 'America/Los_Angeles'],
    ['UTC-7 丹佛', 'America/Denver'],
    ['UTC-6 芝加哥', 'America/Chicago'],
    ['UTC-5 纽约', 'America/New_York'],
    ['UTC-5 多伦多', 'America/Toronto'],
  ],
  拉丁美洲: [
    ['UTC-6 墨西哥城', 'America/Mexico_City'],
    ['UTC-4 圣地亚哥', 'America/Santiago'],
    ['UTC-3 圣保罗', 'America/Sao_Paulo'],
    ['UTC-3 布宜诺斯艾利斯', 'America/Argentina/Buenos_Aires'],
  ],
  欧洲: [
    ['UTC+0 伦敦', 'Europe/London'],
    ['UTC+1 巴黎', 'Europe/Paris'],
    ['UTC+1 柏林', 'Europe/Berlin'],
    ['UTC+1 阿姆斯特丹', 'Europe/Amsterdam'],
    ['UTC+1 马德里', 'Europe/Madrid'],
    ['UTC+1 罗马', 'Europe/Rome'],
    ['UTC+2 雅典', 'Europe/Athens'],
    ['UTC+3 莫斯科', 'Europe/Moscow'],
  ],
  '中东 / 非洲': [
    ['UTC+1 拉各斯', 'Africa/Lagos'],
    ['UTC+2 开罗', 'Africa/Cairo'],
    ['UTC+2 约翰内斯堡', 'Africa/Johannesburg'],
    ['UTC+3 伊斯坦布尔', 'Europe/Istanbul'],
    ['UTC+3 利雅得', 'Asia/Riyadh'],
    ['UTC+4 迪拜', 'Asia/Dubai'],
  ],
  亚洲: [
    ['UTC+5 卡拉奇', 'Asia/Karachi'],
    ['UTC+5:30 新德里', 'Asia/Kolkata'],
    ['UTC+7 曼谷', 'Asia/Bangkok'],
    ['UTC+7 雅加达', 'Asia/Jakarta'],
    ['UTC+7 胡志明市', 'Asia/Ho_Chi_Minh'],
    ['UTC+8 北京/上海', 'Asia/Shanghai'],
    ['UTC+8 香港', 'Asia/Hong_Kong'],
    ['UTC+8 新加坡', 'Asia/Singapore'],
    ['UTC+8 吉隆坡', 'Asia/Kuala_Lumpur'],
    ['UTC+9 东京', 'Asia/Tokyo'],
    ['UTC+9 首尔', 'Asia/Seoul'],
  ],
  大洋洲: [
    ['UTC+10 悉尼', 'Australia/Sydney'],
    ['UTC+12 奥克兰', 'Pacific/Auckland'],
  ],
  其他: [['UTC', 'UTC']],
};
export const OUTREACH_TIMEZONE_OPTIONS: readonly OutreachTimezoneOption[] = Object.entries(ZONES).flatMap(
  ([group, zones]) => zones.map(([label, value]) => ({ group, label, value })),
);

/** "UTC+8（北京/上海）"; zones outside the list are shown by their id. */
export function formatOutreachTimezoneLabel(zone: string | null | undefined): string {
  const value = zone?.trim() ?? '';
  const label = OUTREACH_TIMEZONE_OPTIONS.find((option) => option.value === value)?.label ?? value;
  const [offset = '', ...city] = label.split(' ');
  return city.length ? `${offset}（${city.join(' ')}）` : label;
}
