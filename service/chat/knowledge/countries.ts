import type { Market } from '../../prospects/markets';

interface Country {
  /** What buyers care about. */
  values: string;
  /** Which papers and labels the goods need. */
  papers: string;
}

const LINES = `
DE|交期准、资料齐，改动要书面确认|包装要在 LUCID 登记，带电产品还要 WEEE 注册
FR|设计和售后，习惯用法语沟通|说明书和标签要有法语，包装要印 Triman 分类标识
US|供货稳定、回复快，连锁店会要产品责任险|产品上要印 Made in China，附加关税先算进报价
GB|小批量、交期短，沟通直接|认 UKCA 或 CE 标志，插头要符合 BS 1363
MX|价格和长期关系，常要求账期|很多消费品要 NOM 认证，标签要有西班牙语
PL|价格，也常把货转卖到周边国家|按欧盟统一要求，说明书要有波兰语
IT|外观和材质，谈价时间较长|包装要标注材质编码，说明书要有意大利语
ES|价格和关系，八月多数公司放假|按欧盟统一要求，说明书要有西班牙语
NL|效率和环保，英语沟通没有障碍|按欧盟统一要求，很多货经鹿特丹转往周边
CL|价格和交期，季节与北半球相反|带中智自贸协定的原产地证，多数产品零关税
AE|现货、价格和交期，不少货会转口|部分产品要 ECAS 认证，标签最好有阿拉伯语
SA|交期和文件是否齐全|先在 SABER 平台办产品证书，每批货再办一次货运证书
QA|工期和交期，常按项目采购|标签最好有阿拉伯语，原产地证和发票要认证的先问清
VN|价格，先用小单测试|带 Form E 或 RCEP 原产地证，可以享受优惠关税
TH|价格和售后，先用小单测试|部分电器和钢材要 TISI 认证，带 Form E 可以享受优惠关税
MY|价格和稳定供货，华语沟通方便|部分电器要 SIRIM 认证，带 Form E 可以享受优惠关税
ID|价格，进口手续多，看重经验|部分产品要 SNI 认证，进口商要有进口许可
ZA|价格和耐用|带电产品要有 NRCS 的 LOA 批准
NO|质量和环保，可以接受较高的价格|认 CE 标志，但不在欧盟关税区，要单独报关
JP|外观没有瑕疵、每批一致，首单小、考察久|带电产品要 PSE，接触食品的按食品卫生法检测
KR|设计和更新速度|带电产品和儿童用品要 KC 认证
BR|到岸总成本，因为进口税费高|部分产品要 INMETRO 认证，带无线功能要 ANATEL
CA|供货稳定，英法双语包装|消费品标签要英法双语，带电产品看 CSA 或 cUL
AU|质量稳定|带电产品要 RCM 标志，木质包装查得很严
IN|价格，习惯多轮还价|很多品类要 BIS 认证，报价前先查目录
RU|价格和付款渠道|多数产品要 EAC 认证，先确认双方银行能处理这笔款`;
const COUNTRIES = new Map(
  LINES.trim()
    .split('\n')
    .map((line): [string, Country] => {
      const [code = '', values = '', papers = ''] = line.split('|');
      return [code, { values, papers }];
    }),
);
const OTHERS: Country = {
  values: '价格、交期和能不能小批量试单',
  papers: '要哪些认证和标签，请买家或他的报关行列一份清单',
};

const EUROPEAN_UNION = new Set(
  'DE FR PL IT ES NL SE DK FI BE AT PT GR CZ HU RO IE BG HR SK SI LT LV EE LU CY MT'.split(' '),
);
export const isInEuropeanUnion = ({ code }: Market): boolean => EUROPEAN_UNION.has(code);

export const countryOf = ({ code }: Market): Country => COUNTRIES.get(code) ?? OTHERS;
