import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { CERTIFICATES, findCertificates } from '../../trade/company-facts';
import { cityIn } from '../../trade/places';

const anyOf = (...patterns: string[]) => new RegExp(patterns.join('|'), 'u');

/** "有CE认证" is a statement, "要什么认证" a question. */
export const QUESTION =
  /[?？吗呢]|(.)[不没]\1|什么|怎么|如何|多[少久长]|哪|咋|啥|谁|(?<!十)几[天个吨封箱件年]|还是|(?:能|会|行|有人.?)[^，。]{0,5}不$/;

/** Words before a wish: "麻烦在回信里再…", "第一封最后…". */
const BEFORE =
  '^(?:请|麻烦你?|帮我|算了|那|先|再|也|还[要得有]?|都|每封(?:信|邮件)?[都也]?|顺[便手]|最后|在?最后|[开结末][头尾]|另外|多|最好|应该|能不能|在?(?:邮件|回?信|回复|标题|主题)[里中上]?面?|第.封(?:信|邮件)?[里中]?)*';
/** Wishes for the previous version of a mail, also after a sentence was added. */
export const UNDO =
  /[改换用加]回|(?:[上前始]|原来)一?那?[版稿]|恢复(?!生产|供)|撤[销回]|还原|还是(?:用|要)?(?:[上前]|原|之前|刚才)|^(?:把|刚才?|加的)*[这那]句话?(?:还是|先)?(?:不要|删|去掉)/;
/** How users ask to change a mail that they see. */
const CHANGE = anyOf(
  // "加上交期", "顺便提一下包装", "别写价格", "最后问一句他们的尺寸"
  `${BEFORE}(?:加[上一句个点进这]|补[上充一]|[添插删]|写[上进明清]|[提讲说](?:[一到及下明清]|我们|有|可以)|注明|强调|突出|去掉|(?:别|不要?|不用)再?(?:[写提说放问]|出现)|(?:告诉|邀?请|让|问.{0,2})(?:他|她|对方|客户|买家)(?!.*[写封]))`,
  UNDO.source,
  '翻译?成?中文|中文(?:意思|大意|版|翻译)|(?:发给|换成)(?:同|他们|这家)?公司?的?另[外一]',
  // "把证书写进去", "价格先不写了"
  '^\\p{sc=Han}{2,3}(?:要|应该)写|^\\p{sc=Han}{2,4}写 ?\\d|^(?!国家|市场|客户)\\p{sc=Han}{2,6}[改写]成|^(?:再|更|不够|英文|语气|口气|写得|不要太|别太)*(?:客气|随[意便]|正式|礼貌|轻松|口语|地道|热情|专业(?![做生])|啰嗦)|^(?:能不能|可以|请|帮我|再)*把(?!客户|公司|名单).*(?:[写加补放][上进明清]|删|[去拿换]掉)|[写加补放](?:上|进去?)(?:(?:邮件|信)里?)?$|(?:不|别|不用)[写提附]了?$|[”"]不要了$',
  // "价格那句怎么没了？", "交期怎么没写"
  '[这那][一二三四五两]?[句段块](?!.*(?:意思|英文|对吗))|第[一二三四五两\\d][句段]|怎么(?:没|还)(?:[写加提]|有.句)',
  // "结尾的感谢不要", "第二家那封加个PS"
  '(?:标题|主题)[里中][放加写]|[开结末][头尾].*(?:不要|删|去掉)|[这那]封.{0,4}[加改删换去补写]|(?:^|[加写补]个?)PS',
  // "twice改成three times"
  String.raw`^[a-z][\w '-]*(?:[改换]成|[去删]掉|[这那][几两]?个?字)`,
  // "称呼用 Dear", "质保写错了，是两年", "交期不是 30 天，是 35 天"
  '(?<!公司.?)英文名?(?:应该|要)?[是叫写用改]|(?:^|[，,])(?:称呼|抬头|署名|落款|签名|标题|主题|结束语|[开结]尾|开头)[用写换改加别不要太谢说问先]',
  String.raw`^.{2,}(?:写错|不对|错)了?[，,].*[是写用叫给]|不是 ?\d.*是 ?\d`,
);

/** "回他…", "客户的邮件怎么回？" */
const REPLY =
  /(?<![没不]有?)[回答](?:他|她|复|信|邮件|一?[下句封个]|客户|对方|[：:？?，,]|$)|答复|给(?:他|她|客户|对方)(?:便宜|降|让|优惠)/;
/** What a supplier offers: "三年", "500 个起", "5%". */
const TERM =
  /(?:降到?|让到?|最低)\s*\d|[\d一二两三四五六七八九十百千半]\s*(?:%|天|周|个?月|年|美|刀|欧|块|元|USD|\p{sc=Han}{1,2}(?:起|以上))|USD|免费|到付|定金|FOB|CIF|EXW|可以|没问题/iu;
/** What a buyer says, or a matter for which `mails.md` has texts. */
const NO_TERM =
  /(?<!回)(?:客户|他|她|对方|买家|老外)[^，。]{0,3}[问说想要嫌]|[能可]不[能可]|拖|逾期|没[付到]|欠|晚|延|少了|漏|坏|破|赔|退|错|取消|停产|涨/;

/** What companies say about themselves and their goods. */
const FACT = anyOf(
  String.raw`\d|\b[A-Z-]{2,}\b|(?<!第)[一二两三四五六七八九十百千][年天个件套条台只箱层种款色]`,
  '起订|交期|交货|打样|定金|付款|优势|认证|包装|材质|现货|定制',
  '^我们.+是.+的$|^(?:我们?|咱们?|本厂|我司|厂|工厂|公司)[是在做叫家厂公工有的]|^(?:主要|专业|专门?)?(?:做|生产)|[厂产做定]的?$|^\\p{sc=Han}{2}的$|^(?:不[含加]|[无全纯可自])',
);
/** A request, or something about a buyer. */
const REQUEST =
  /了解|全球|帮|请|通知|报价单|报个?价给|提醒|放假|[写发](?:一?封|邮件|信)|给第|找|查|想|[回来]信|[回答]复|[口销发]商|\d ?家|(?<![老大])[客买][户人家](?!主要|多|都|集中|分布|在|的?(?:标|牌|品牌|logo|设计|图|要求|包装))|对方|(?<!吉)[他她你]/;
/** What else texts tell that do not say what the company makes: problems, changes. */
const EVENT = /老外|改|换|写|不[是问]|[才只差]|(?<!犹)太|没(?!有?[加添])|(?<!过)了/;

/** One of the user's terms, such as "起订量改成500" or "我们付款只做T/T", but not "起订量500客户嫌多". */
const OWN_TERM =
  /^(?:记(?:一下|住)|[记说写搞]错了?|对了|现在|以后|我们?|咱们?|公司|工?厂里?|最新|[，,：:\s的])*(?:(?:最[低小])?起订|MOQ|交期|交货|货期|大货|打样|付款|[定订]金|[月年日]?产[能量]|[月年日]产|质保|保修|[也还都只]?(?:接受|收(?!到))|[也都还新刚又只没]*(?:有|拿到?|通过|办)了?(?=.*\b(?:CE|RoHS|REACH|FDA|LFGB|FSC|BSCI|Sedex|GRS|ISO|UL|ETL|FCC|UKCA|SGS)))(?!.*(?:(?<![老新])客|[他她找写帮]|发(?!货)|买家|对方|邮件)).*(?:\d|[一二两三四五六七八九十半]+(?:成|个?[周月天年]|星期)|\b[TLDO]\/?[TCPA]\b|电汇|信用证|全款|[A-Z]{2})/i;
/** "不对，是 300 台" */
export const CORRECTION =
  /^(?:[哦啊噢]|不对|不是|[说写记搞打弄]?错了?|更正|刚才|应该|改成|是|[，,。\s]|\d+[^\d，,]{0,3}[，,])+(\d[\d.,]*)\s*([^\d\s，,。]{1,3})$/;
/** "BSCI跟GRS都有，Oeko-tex在办" */
const tellsCertificates = (clause: string): boolean =>
  /^(?!.*[客他她找写帮要]).*(?:有了?|齐全|在[办申做]|[过到]了)$/.test(clause) &&
  Object.values(findCertificates(clause)).some(({ length }) => length);
export const isOwnTerm = (text: string): boolean =>
  (OWN_TERM.test(text) || CORRECTION.test(text) || clausesIn(text).every(tellsCertificates)) &&
  !QUESTION.test(text);

const BLANKS = new RegExp(
  String.raw`(?<=\p{sc=Han})(?:\s+(?=\p{sc=Han}|\d+\p{sc=Han}{1,2}(?:起|工人))|(?<![有过到办])\s+(?=${CERTIFICATES.source}))|\s+(?=[有可想找帮])`,
  'giu',
);
/** Puts commas for the blanks between clauses: "做饮水机 有CE认证". Headings get a colon: "联系人 林国强". */
export const commasForBlanks = (text: string): string =>
  text
    .replaceAll(/(?<=(?:^|[\s，,])(?:公司|厂名|产品|主营|联系人|地址))\s+(?=\p{sc=Han})/gu, '：')
    .replaceAll(BLANKS, '，');
export const clausesIn = (text: string): string[] =>
  text.match(/[^，。；：！,;:!\s][^，。；：！,;:!\n]+/g) ?? [];

const MAKES_GOODS =
  /^(?:(?:我们|我[家厂司]|本厂|[咱俺]们?)(?:公司|工?厂|家)?)?(?:家里|主要|专业|专门?)?(?:是?做|卖|生产(?![延进])|经营|主营)[^这那了过到出]{2,}?(?:[\d一二两三四五六七八九十多几]+年了?)?$/;
/** Terms may speak of the buyer: "运费客户付". */
const OWN_TERMS =
  /^(?!.*(?:找|提醒|通知|写)).*(?:样[品块机板]|运费|定金|付款|余款|尾款|按客|(?:可以|能)(?!帮|给我|不能|.*(?:[找查写]|多少|几)))/;
/** Whether a text only tells facts: "304不锈钢，壁厚1.2毫米，CE和UL都有，300台起订". */
export function isStatement(text: string): boolean {
  const clauses = clausesIn(text);
  const [first = ''] = clauses;
  // "做电子门锁的" alone introduces a company.
  const isFactory =
    /.{2}(?:厂家?|公司|加工|(?:制造|生产|供应|出口|贸易)商)$/.test(first) && cityIn(first.slice(0, 6)) !== '';
  const isMaker =
    isFactory ||
    clauses.some(
      (clause) =>
        MAKES_GOODS.test(clause) &&
        ((clause === first && clauses.length > 1) ||
          (clause === clauses[1] && cityIn(first)) ||
          /^[我本咱俺]|的$/.test(clause)),
    );
  const facts = clauses.filter((clause) => FACT.test(clause)).length;
  const others = clauses.filter((clause) => !OWN_TERMS.test(clause));
  const other = isMaker ? [REQUEST] : [REQUEST, EVENT];
  const isOther =
    CHANGE.test(text) || QUESTION.test(text) || other.some((words) => words.test(others.join('，')));
  // "希腊的奶酪厂，10 人以上" and "做指甲油的，意大利" ask for buyers.
  const asksThere =
    findMarkets(first).length || clauses.some((clause) => /^(?:市场)?$/.test(withoutPlaces(clause).trim()));
  return (isMaker || (facts > 1 && facts >= clauses.length / 4)) && !isOther && !asksThere;
}

/** Greetings have texts of their own. */
const FIRST_MAIL =
  /^(?!.*(?:祝福|问候|祝贺)).*(?:给[^，]{2,8}[那这]家[^，]{0,2}[写发]|(?:给.+|^(?:请|帮我|再|给我)*)[写发来][^的]{0,5}开发信|(?:写给|[写发]个?(?:信|邮件)给)(?:第|最[大多])|[写发]第一封|给最[大多][^，]{0,4}[写发]|[写发]一?封(?:信|邮件)?给(?!客户|[他她]|对方)|[写发].{0,2}(?:邮件|信)过去|给[^，]{0,6}[第前].{1,2}家[^，]{0,3}[写发]|第.{1,2}家[^，]{0,4}[写发](?![票货样我给])|(?:第[二三]|最后[那一]?)封(?:信|邮件)?[也都]?写好?了?$|每家.{0,2}[写发来]|^(?:给他们|帮我|那就?)*都[写发来]一?封)/s;
export const asksForMail = (text: string): boolean =>
  FIRST_MAIL.test(text) && !QUESTION.test(clausesIn(text)[0] ?? '');
/** "他没回，再跟进一封", but not after a quotation. */
const FOLLOW_UP =
  /^(?!.*(?:[价款货样单]|合同))(?=.*(?:[写发来]|跟进)).*(?:跟进|[没不](?:有|给)?(?:回|理)|没(?:动静|消息))/s;

/** Points for a meaning that the wording suggests, whatever the subject is. */
const SURE = 40;
const LIKELY = 2;
/** Points for requests about mails. `hasMail` tells whether the chat has shown one. */
export function evidenceIn(text: string, hasMail: boolean): Partial<Record<string, number>> {
  // A buyer's sentence ends where the user's own words begin.
  const offers = clausesIn(text.replaceAll(/[.?!][”"]?\s*(?=\p{sc=Han})/gu, '，')).some(
    (clause) => TERM.test(clause) && !NO_TERM.test(clause),
  );
  if (offers && REPLY.test(text)) return { reply: SURE };
  // "写封严重的" asks for another mail.
  const isOther = QUESTION.test(text) || /[写来发]一?封/.test(text);
  // "价格先不写" may belong to the request for a new mail.
  if (asksForMail(text) || (hasMail && FOLLOW_UP.test(text))) return { mail: SURE };
  const isTerms = clausesIn(text).every((clause) => OWN_TERMS.test(clause)) && !QUESTION.test(text);
  const change = CHANGE.test(text) || isOwnTerm(text) || isTerms ? SURE : isOther ? 0 : LIKELY;
  return hasMail ? { plan: change } : {};
}
