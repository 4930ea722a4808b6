import { letterSum } from '../core/letter-sum';
import type { ProspectCompany } from '../prospects/records';

/** What a background check found out about a company, apart from its imports. */
export interface CheckFindings {
  conclusion: string;
  /** How to be paid for the first order. */
  terms: string;
  risk: string;
  founded: number;
  owners: string;
  channels: string;
  ownBrand: string;
  clue: string;
}

/** Conclusion, terms and risk. Several entries with the same conclusion make it more frequent. */
const CONCLUSIONS = `
可以合作|首单 5 万美元以内可以收 30% 预付款，余款见提单副本付清|没有发现诉讼、欠款或经营异常
可以合作，从小单开始|首单控制在 2 万美元以内，30% 预付，余款发货前付清|没有诉讼记录，但公开的财务资料很少
可以合作，先不给账期|30% 预付，余款发货前付清，连续两单按时付款后再谈账期|有两家供应商提到过晚付款，最长 40 天
谨慎合作|首单收 50% 预付款，余款发货前付清|去年有一起货款纠纷，已经和解
可以合作，从小单开始|首单控制在 1 万美元以内，30% 预付，余款发货前付清|没有诉讼记录，但公司近两年换过股东
可以合作|首单收 30% 预付款，5 万美元以上改用即期信用证|没有发现诉讼或欠款，近三年都按时提交年报
暂不建议合作|一定要做时先收全款再排产，或者使用即期信用证|年报逾期一年没有提交，还有一起未结的货款诉讼`
  .trim()
  .split('\n')
  .map((line) => {
    const [conclusion = '', terms = '', risk = ''] = line.split('|');
    return { conclusion, terms, risk };
  });
const OWNERS = ['家族持股', '创始人持股', '两名合伙人持股', '属于一家区域贸易集团'];
const CHANNELS = [
  '批发为主，供应当地零售店和小型连锁',
  '六成供应连锁商超，其余批发',
  '网店和门店各占一半',
  '工程客户为主，按项目采购',
  '给五六家二级经销商供货',
];
const OWN_BRAND = ['没有自有品牌', '自有品牌约占一成', '自有品牌约占三成', '自有品牌约占一半'];
const CLUES = [
  '官网上个季度增加了新品类',
  '正在招聘品类采购',
  '今年参加了两个本行业的展会',
  '计划在年内新开一个仓库',
  '近半年没有扩充品类的迹象',
];

/** The same for the same company, whoever asks. */
export function findingsAbout({ display_name }: Pick<ProspectCompany, 'display_name'>): CheckFindings {
  const number = letterSum(display_name.trim().toLowerCase());
  const pick = <T>(list: readonly T[], step = 1) => list[Math.floor(number / step) % list.length] as T;
  return {
    ...pick(CONCLUSIONS),
    founded: 1984 + (number % 31),
    owners: pick(OWNERS, 2),
    channels: pick(CHANNELS, 3),
    ownBrand: pick(OWN_BRAND, 5),
    clue: pick(CLUES, 7),
  };
}
