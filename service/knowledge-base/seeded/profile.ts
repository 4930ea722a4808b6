import type { KbChange } from '../write-changes';

/** A lamp factory: the seeded company, and the example content for unknown web sites. */

export interface Company {
  name: string;
  /** Host of its web site. */
  site: string;
}

const picture = (site: string, file: string) => `/src/${site}/images/${file}`;
const SCENES = '### 适用场景';

const PAGES: readonly [path: string, text: (company: Company) => string][] = [
  [
    '公司介绍',
    ({ name }) => `${name}成立于 2009 年，有 140 名员工和两条装配线，为欧洲 11 个国家的批发商供货。

- 主营：LED 筒灯、露营灯、太阳能庭院灯
- 月产能：40,000 件
- 认证：CE、RoHS，ENEC 办理中

## 为什么选择我们

7 天出样，30 天交货。每批货附第三方检验报告，见[认证](/wiki/认证与质量/认证.md)。

> 一家工厂，一个联系人，从打样跟到售后。`,
  ],
  [
    '常见问题',
    () => `## 最小起订量是多少？

筒灯与露营灯 **300 件**，庭院灯 500 件。首单可以混装三个型号。

## 可以贴牌吗？

可以。包装设计由我们提供，起订量不变。

## 付款方式

30% 预付，发货前付清；合作满一年可申请 60 天账期。`,
  ],
  [
    '产品/index',
    () => `三个系列共 42 个型号，全部自有模具。

1. 室内：筒灯、轨道灯
2. 户外：庭院灯、壁灯
3. 便携：露营灯`,
  ],
  [
    '产品/主推产品',
    ({ site }) => `| 型号 | 名称 | FOB 宁波 | 起订量 |
| --- | --- | ---: | ---: |
| LD-210 | 铝制筒灯 | $4.80 | 300 |
| LC-36 | 充电露营灯 | $7.90 | 300 |
| LS-08 | 太阳能庭院灯 | $6.40 | 500 |

## 图片

![LD-210 铝制筒灯](${picture(site, 'ld-210.png')})

![LC-36 充电露营灯](${picture(site, 'lc-36.png')})

![LS-08 太阳能庭院灯](${picture(site, 'ls-08.png')})

完整价格见[出口报价表](/src/uploads/产品/出口报价表.xlsx)。`,
  ],
  [
    '产品/LED 筒灯',
    () => `## LD-210

10 W，900 lm，开孔 95 mm，铝制散热体。

${SCENES}

酒店走廊、办公室与样板间。

## LD-260

18 W，1,700 lm，开孔 145 mm，可选 DALI 调光。

${SCENES}

商场与展厅，层高 3 米以上。

## 安装

\`\`\`
开孔 → 接线 → 压紧弹簧 → 通电测试
\`\`\``,
  ],
  [
    '产品/磁吸轨道灯',
    () => `48 V 低压轨道，灯头免工具更换。\n\n- 轨道长度 1 m、2 m、3 m\n- 显色指数 Ra ≥ 90`,
  ],
  [
    '产品/产品选型',
    () => `## 先看层高\n\n3 米以下选 LD-210，以上选 LD-260。\n\n## 再看环境\n\n浴室与檐下选 IP54 以上。`,
  ],
  ['产品/户外照明/index', () => `户外系列均为 IP65，两年质保。`],
  [
    '产品/户外照明/太阳能庭院灯',
    () => `LS-08 充满电后可连续照明 **12 小时**，阴雨天 2 天。\n\n${SCENES}\n\n庭院小径、露营地。`,
  ],
  ['产品/户外照明/充电露营灯', () => `LC-36 内置 3,600 mAh 电池，USB-C 充电，可作移动电源。`],
  ['产品/户外照明/壁灯', () => `压铸铝灯体，感应范围 8 米。颜色：黑、灰、铜。`],
  [
    '市场与买家/目标市场',
    () => `德国、波兰与意大利占出口额的 68%。

| 市场 | 占比 | 主要品类 |
| --- | ---: | --- |
| 德国 | 34% | 筒灯 |
| 波兰 | 21% | 露营灯 |
| 意大利 | 13% | 庭院灯 |

买家的样子见[理想客户画像](/deliverables/ideal-customer-profile.md)。`,
  ],
  ['市场与买家/德国', () => `批发商看重 ENEC 认证和 48 小时内的答复。采购高峰在 8 月与 1 月。`],
  ['市场与买家/波兰', () => `价格敏感，偏好混装首单。常用付款方式为 30% 预付。`],
  ['市场与买家/买家类型', () => `- 区域批发商\n- 建材连锁的自有品牌\n- 户外用品电商`],
  ['市场与买家/竞争对手', () => `同价位的工厂多在中山，交期 45 天。我们的优势是 30 天交货和自有检测室。`],
  [
    '认证与质量/认证',
    () => `全系列通过 **CE** 与 **RoHS**，户外系列另有 IP65 报告。ENEC 正在办理，预计年底完成。`,
  ],
  ['认证与质量/质检流程', () => `1. 来料抽检\n2. 老化 8 小时\n3. 出货前按 AQL 2.5 抽检`],
  ['认证与质量/测试报告', () => `报告按批次保存五年，可按订单号索取。`],
  [
    '交付与服务/起订量与交期',
    () => `最小起订量（MOQ）为 300 件，庭院灯 500 件。\n\n标准交期 30 天，旺季 40 天。`,
  ],
  ['交付与服务/打样', () => `打样周期 **7 天**。样品费在首单中退还。`],
  ['交付与服务/包装与物流', () => `外箱五层瓦楞，跌落测试 80 cm。宁波港出货，支持 FOB 与 CIF。`],
  ['交付与服务/售后', () => `两年质保，不良品在下一单补发。`],
  ['公司动态/index', () => `10 月参加香港秋季灯饰展，展位 3C-D12。`],
];

const DOCUMENTS: readonly [slug: string, text: (company: Company) => string][] = [
  [
    'company-profile',
    ({ name }) => `# 公司画像

## 30 秒版

${name}是一家面向欧洲批发商的 LED 灯具工厂。主营筒灯、露营灯和太阳能庭院灯。以稳定的交期见长。买家从打样到售后只找一个联系人。

## 还不能承诺的

ENEC 认证尚在办理，不要写进报价单。

## 可验证事实

- 成立于 2009 年，140 名员工，月产能 40,000 件
- 7 天出样，30 天交货
- CE、RoHS 齐全，自有检测室
- 300 件起订，首单可混装

来源：[公司介绍](/wiki/公司介绍.md)`,
  ],
  [
    'ideal-customer-profile',
    () => `# 理想客户画像

## 谁最可能买

德国与波兰的区域批发商，员工 20 至 200 人，已有从中国进口的经验。

## 概述

年采购灯具 50 万美元以上，注重补货速度。

## 不合适的买家

只做零售的小店；要求 15 天以内交货的项目商。

## 概述

遇到时礼貌谢绝，介绍给本地经销商。`,
  ],
  [
    'outreach-strategy',
    () => `# 客户触达策略

## 第一句说什么

从对方官网上的一个品类说起，再说 30 天交货。

## 跟进节奏

1. 第 3 天：附上对应型号的报价
2. 第 8 天：提出寄样
3. 第 15 天：问补货计划

| 买家 | 切入点 |
| --- | --- |
| 批发商 | 交期与补货 |
| 自有品牌 | 贴牌与包装 |`,
  ],
];

const toPageText = (title: string, body: string) => `# ${title}\n\n${body}\n`;
const lastOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/** Creates a page that was read from a web site. */
export const textPage = ({ site }: Company, path: string, text: string, index: number): KbChange => ({
  path: `/wiki/${path}.md`,
  content: toPageText(path.endsWith('/index') ? lastOf(path.slice(0, -'/index'.length)) : lastOf(path), text),
  facts: { domain: site, sources: [`https://${site}/${index ? `page-${index}.html` : ''}`] },
});

/** All pages of the web site, in the order in which they are read. */
export const pagesOf = (company: Company): KbChange[] =>
  PAGES.map(([path, text], index) => textPage(company, path, text(company), index));

export const documentsOf = (company: Company): KbChange[] =>
  DOCUMENTS.map(([slug, text]) => ({ path: `/deliverables/${slug}.md`, content: `${text(company)}\n` }));
