import { INTRODUCTION, understand } from '../chat/scripts/understand';
import { findCertificates, readCompanyFacts } from './company-facts';
import type { Trade } from './example';
import { cityIn } from './places';

/** "我们是广东惠州的乐器厂", "我们工厂在宁波", but not "我们在广州见客户". */
const PLACE =
  /我们?(?:(?:公司|工厂|厂)在|(?:公司|工厂|厂)?(?:是|位于)|在(?=[^，。,]{2,4}(?:[，。,]|$)))([^，。,]{2,12})/;

/** "署名写 Lily Chen", "我叫 Lily Chen". */
const NAME =
  /(?:署名|落款|签名|我叫|英文名)[^，。,A-Za-z]{0,3}((?!Best|Kind|Warm|Yours)[A-Z][a-z]+(?: [A-Z][a-z]+)*)/;

/** Reads what a user says about his company in chats: "我们在惠州，交期 35 天，有 FSC 认证". The newest text comes first. */
export function readStatements(
  texts: readonly string[],
): Pick<Trade, 'facts'> & Partial<Pick<Trade, 'certificates'>> {
  const statements = texts.filter((text) => understand(text).meanings[0] === INTRODUCTION);
  const { facts } = readCompanyFacts(statements.map((text) => ({ path: '', text })));
  const city = texts.map((text) => cityIn(PLACE.exec(text)?.[1] ?? '')).find(Boolean);
  const contact = texts.flatMap((text) => NAME.exec(text)?.[1] ?? [])[0];
  const certificates = findCertificates(statements.join('\n'));
  return {
    facts: { ...facts, ...(city ? { city } : {}), ...(contact ? { contact } : {}) },
    ...(certificates.held.length || certificates.pending.length ? { certificates } : {}),
  };
}
