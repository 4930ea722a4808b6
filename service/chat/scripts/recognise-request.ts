/** The question of the demonstration for new users. */
export const DEMO_QUESTION =
  '帮我挖掘潜在客户，行业和地区信息如下： 北美或欧洲地区的无线耳机进口商，需要有中国进口记录';

const BUYERS =
  '客户|买家|进口商|批发商|经销商|分销商|代理商|采购商|零售商|渠道商|贸易商|承包商|买手店|buyers?|importers?|distributors?|wholesalers?|customers?|retailers?';
const SEARCH_VERBS = '找|挖掘|搜|推荐|筛选|开发|获取|来一批|要一批|find|search|look(?:ing)? for|get me';
const toRegExp = (words: string) => new RegExp(words, 'is');

/** "公司", except companies that are not buyers ("物流公司") and compounds such as "公司网站". */
const COMPANY =
  '(?<!物流|货运|快递|翻译|检测|认证|验厂|报关|设计|会计|招聘|保险|展览|注册)公司(?!网站|官网|简介|介绍|注册|名|年会|团建|章程)';
const BUYER_REQUEST = toRegExp(`(?:${SEARCH_VERBS}).*(?:${BUYERS}|\\d+ *家|一批|连锁|${COMPANY})`);
/** A text that only names goods, places and a kind of buyer. */
const ONLY_BUYERS = toRegExp(
  `^(?!.*(?:帮|请|给|发|联系|跟进|维护|回复|看|整理|拜访|见|约|催|谢|有|是))[^，。？！,.?!]{2,30}(?:${BUYERS})[。.]?$`,
);
/** Questions, complaints, and texts about existing customers. */
const NO_SEARCH =
  /怎么|如何|为什么|为啥|怎样|什么时候|什么[？?]?$|值得|(.)不\1|多久|多少钱|找哪[家个]|(?<!帮)我们?(?:已经)?找到|管理(?:软件|系统)|应该|吗[？?]?$|呢[？?]?$|删|清空|导出|投诉|退款|退钱|取消|别|不想|不用|不要(?:再)?找|我(?:的|所有)|老客户|客户(?:说|问|要求|嫌|投诉|想|不|一直|没|回|催|让|跟|给)|找不到|找(?:到)?回|供应商$|货代|(?:上次|你们?)找的|不对|不准|上次|之前|昨天|刚才|how |why |what |delete|refund/i;
/** Excluded work, as in "不做背调、不写开发信". */
const EXCLUDED = /(?:暂时|先)?(?:不要?|别|不用)(?:做|写|查|发|再)[^，。、；]*/g;

/** Removes the parts of a request that exclude work. */
const withoutExclusions = (text: string): string => text.replaceAll(EXCLUDED, '');

/** Whether the text requests new customers, rather than asking about existing ones. */
export function isBuyerRequest(text: string): boolean {
  const request = withoutExclusions(text);
  if (/更多客户|再找|(?:挖掘|获取|寻找).{0,12}潜在客户|按当前配置/.test(request)) return true;
  const sentences = request.match(/[^。！？!?\n]+[。！？!?]?/g) ?? [];
  return sentences.some(
    (sentence) => !NO_SEARCH.test(sentence) && (BUYER_REQUEST.test(sentence) || ONLY_BUYERS.test(sentence)),
  );
}

/** Questions about the work, not requests for it. */
const QUESTION =
  /怎么(?!样)|如何|为什么|为啥|什么是|是什么|什么意思|(?:包括|包含)哪些|多少钱|要多久|收费|^[^，,]*(.)不\1[？?]?$|(?:吗|呢)[？?]?\s*$|\b(?:how|why|what is)\b/i;
export const isQuestion = (text: string): boolean => QUESTION.test(text);
/** Patterns for each kind of work. They are strict, because most work costs points. */
const WORK_PATTERNS = {
  competitors: /分析.*竞争对手|(?:它|公司|他们)的?竞争对手/,
  risk: /评估.*交易风险|交易风险评估|风险评估/,
  rhythm: /(?:预测|分析).*采购(?:周期|节奏)/,
  check:
    /(?:做|进行|查|调查|来|跑|生成|深度|开始|对).*(?:背调|背景调查|资信)|^(?:背调|背景调查)|background check/i,
  customs: /(?:查|看|拉|调出|分析).*(?:海关(?!编码|查验|监管)|提单|进口记录|腾道)|^(?:海关|腾道)数据/,
  reply: /(?:写|起草|草拟)[^，。]*(?:回复|回信)/,
  plan: /(?:改|换|缩短|调整|重写|短).*(?:触达计划|第[一二三]封)|(?:触达计划|第[一二三]封).*(?:改|换|缩短|调整|重写|短|语气)/,
  mail: /^(?!.*(?:老婆|老公|朋友|孩子|父母|辞职|请假|检讨|情书)).*(?:写|起草|草拟|拟|定制|生成|来|给我|设计).*(?:开发信|邮件|一封)|(?:write|draft)\b.*\b(?:e-?mail|letter)/i,
  compare: /批量(?:核对|分析|查)|对比这些|核对名单/,
  contacts:
    /(?:找|挖掘|获取|补|查)[^，。]{0,20}(?:联系人|决策人|负责人)|第[一二两三四五六七八九十\d]+家[^，。]{0,6}(?:联系人|联系方式|邮箱|电话)/,
  report: /(?:写|生成|出|做|来|整理|要).*(?:市场|行业).*(?:报告|分析)|^[^，。？！]*(?:市场|行业)报告$/,
  analysis: /分析(?:一下)?.*(?:[A-ZÀ-Ý]\p{L}+ |这家|该公司|以上)|公司分析/u,
} as const;
export type Work = keyof typeof WORK_PATTERNS;

/** Returns the first kind of work that a text requests. */
export function requestedWork(text: string): Work | undefined {
  const request = withoutExclusions(text);
  const sentences = request.match(/[^。！？!?\n]+[。！？!?]?/g) ?? [];
  return (Object.keys(WORK_PATTERNS) as Work[]).find((work) =>
    sentences.some((sentence) => WORK_PATTERNS[work].test(sentence) && !QUESTION.test(sentence)),
  );
}
