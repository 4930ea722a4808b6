import { NAVIGATION_ROUTES as PATHS } from '@/routing/paths';
import type { KbIconName } from '../kit';

/** Texts of the onboarding view. */

interface Fact {
  icon: KbIconName;
  text: string;
}
export const WEBSITE_FACTS: readonly Fact[] = [
  { icon: 'check', text: '不需要准备资料，公司名、行业、规模也可以不填' },
  { icon: 'clock', text: '通常需要几分钟，期间可离开页面处理其他事务' },
  { icon: 'book', text: '整理完成后，知识页面与三份业务档案于本页生成' },
];
export const UPLOAD_FACTS: readonly Fact[] = [
  { icon: 'folder', text: '可以同时选多个文件，也可以整个文件夹一起选' },
  { icon: 'clock', text: '上传完成后先解析文件，再整理成知识页面' },
  { icon: 'book', text: '没有官网也可以建立企业档案；之后随时可以补充资料' },
];

export const MODULE_NODES = [
  {
    icon: 'search',
    name: '搜客户',
    what: '按企业擅长的品类和买家类型，匹配对口的海外买家。',
    problem: '解决：客户名单依赖展会和老客户介绍，开发新买家效率低。',
    route: PATHS.AGENT,
    label: '前往获客智能体',
  },
  {
    icon: 'building',
    name: '潜客管理',
    what: '线索、联系人和跟进进度集中在一处，进展一目了然。',
    problem: '解决：客户信息分散在个人微信和表格，人员变动后难以交接。',
    route: PATHS.CUSTOMER,
    label: '前往潜客管理',
  },
  {
    icon: 'send',
    name: '智能触达',
    what: '用企业知识生成客户触达策略和跟进内容，贴近买家关心的问题。',
    problem: '解决：开发信内容同质化，买家打开后很少回复。',
    route: PATHS.OUTREACH,
    label: '前往智能触达',
  },
] as const;

export const ONBOARDING_STEPS = [
  { title: '读官网', detail: '按导航与产品分类浏览官网，识别主营产品与目标市场。' },
  { title: '整理资料', detail: '将官网内容整理为可检索、可引用的知识页面。' },
  { title: '生成业务档案', detail: '生成公司画像、理想客户画像与触达策略，支持在线阅读与复制。' },
] as const;

/** The rows of the illustration, with the width of their lines. */
export const MANIFEST_ROWS = [
  { name: '公司概览', width: '76%' },
  { name: '产品与品类', width: '92%' },
  { name: '买家与市场', width: '62%' },
  { name: '常见问题', width: '84%' },
] as const;
export const MANIFEST_CHIPS = [
  { icon: 'building', name: '公司画像' },
  { icon: 'target', name: '理想客户画像' },
  { icon: 'mail', name: '客户触达策略' },
] as const;
