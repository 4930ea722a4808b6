import { commasForBlanks } from '../chat/scripts/evidence';
import { understand } from '../chat/scripts/understand';
import { amountsInFigures, clausesOf } from '../edit-requests/read-request';
import { findCertificates, readCompanyFacts, type CompanyFacts, PER_VARIANT } from './company-facts';
import { companyNameIn } from './names-in-english';
import { cityIn } from './places';
import { goodsAtEnd } from './words';

/** These clauses speak of other places than the company's: "我们在广州见客户", "FOB 上海". */
const ELSEWHERE = /[想找往离展]|(?<!搬)到|(?<!张家|连云|龙|贵|防城)港|客户|买家|市场|办事处|仓|FOB|CIF/;

/** Goods, whose names may contain a city: "大理石". */
const GOODS = /(?:做|生产|卖)[^的]*的?|大理石|普洱茶|石狮子|日照时|大连接/g;

/** "署名写 Lily Chen", "我叫 Lily Chen", "公司英文名叫 Bright Harbor". */
const NAME =
  /(?:(?:署名|落款|签名|我的(?:英文)?名字?)(?:[^，。,加]*(?:[改换]成|[写用叫是]))?|我叫|我是[^，。,]*的|(?:[司厂业]的?)?英文(?:公司)?名)[^，。,A-Za-z加不别删去]{0,4}((?!Best|Kind|Warm|Yours)[A-Z][\w&'.-]*(?: [A-Z&][\w&'.-]*)*(?:, (?:Ltd|Inc)\b\.?)?)/;

/** The name with which a request signs mails. */
export const nameSignedIn = (clause: string): string | undefined => NAME.exec(clause)?.[1];

/** "我叫陈雨桐，在金华……" */
const CHINESE_NAME =
  /我(?:叫|的名字是|是[^，。,]*(?:的|经理|销售|业务员|主管|总监))(\p{sc=Han}{2,4})(?=[，。,\s在是]|$)/u;

/** Users often enter their company's name as their own. */
export const FIRM =
  /\b(?:co|ltd|limited|inc|llc|corp|company|factory|trading|industr\w+|group|tech\w*|international)\b/i;

/** Of these, only the latest that users have said is true. */
const TERMS = [
  /起订|MOQ/i,
  /交期|交货|货期|大货/,
  /打样|出样/,
  /付款|[定订]金|[余尾]款|[TL]\/?[TC]/,
  /产能|产量/,
];

/** Reads what a user says about his company in chats: "我们在惠州，交期 35 天，有 FSC 认证". The newest text comes first. `general` are those that are not for a single buyer. */
export function readStatements(texts: readonly string[], general = texts) {
  const statements = general
    .filter((text) => understand(text).introduces || /[说写搞]错|应该是/.test(text))
    .map((text) => amountsInFigures(commasForBlanks(text)));
  const facts: CompanyFacts = {};
  for (const statement of statements.toReversed()) {
    const text = statement
      .replaceAll(new RegExp(`[^，,。]*${PER_VARIANT.source}[^，,。]*`, 'g'), '')
      .replace(/[，,]记(?:一下|住)/, '')
      // "起订量改了，现在500就行"
      .replace(/^([^\d，,。]*)[，,](?=[^，,]*\d)/, '$1');
    const { payment } = facts;
    Object.assign(facts, readCompanyFacts([{ path: '', text }]).facts);
    if (payment && /[也还]/.test(text)) facts.payment = [...new Set([payment, facts.payment])].join('、');
  }
  const company = texts.map(companyNameIn).find(Boolean);
  const places = statements
    .flatMap(clausesOf)
    .filter((clause) => !ELSEWHERE.test(clause))
    .map((clause) => clause.replaceAll(GOODS, ''));
  const city = [...places.filter((clause) => clause.includes('厂')), ...places, company ?? '']
    .map(cityIn)
    .find(Boolean);
  const names: Pick<CompanyFacts, 'contact' | 'english'> = {};
  for (const clause of texts.toReversed().flatMap(clausesOf)) {
    const [words = '', name] = NAME.exec(clause) ?? CHINESE_NAME.exec(clause) ?? [];
    if (name) names[/[司厂业].*[A-Z]/.test(words) || FIRM.test(name) ? 'english' : 'contact'] = name;
  }
  const certificates = findCertificates(statements.join('\n'));
  return {
    statements: statements
      .flatMap((text, at) =>
        clausesOf(text).filter(
          (clause) =>
            !TERMS.some((term) => term.test(clause) && statements.slice(0, at).some((one) => term.test(one))),
        ),
      )
      .filter(
        (clause) =>
          !/[想找]|客户|买家|市场/.test(clause) &&
          goodsAtEnd(clause) !== clause &&
          !NAME.test(clause) &&
          !CHINESE_NAME.test(clause),
      ),
    facts: { ...facts, ...(city ? { city } : {}) },
    names,
    ...(company ? { company } : {}),
    ...(certificates.held.length || certificates.pending.length ? { certificates } : {}),
  };
}
