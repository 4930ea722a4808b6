import { patternOf, patternsOf } from '../edit-requests/patterns';
import { commasForBlanks, CORRECTION, QUESTION } from '../chat/scripts/evidence';
import { understand } from '../chat/scripts/understand';
import { says, wordingOf } from '../chat/scripts/wordings';
import { onlyKnown } from '../outreach/texts/sentence';
import { amountsInFigures, clausesOf, contentOf, partsOf } from '../edit-requests/read-request';
import {
  CERTIFICATES,
  findCertificates,
  factsIn,
  timesInDays,
  type CompanyFacts,
  PER_VARIANT,
} from './company-facts';
import { findStatedGoods } from './find-goods';
import { companyNameIn, namesPerson, personInEnglish, readNames } from './names-in-english';
import { cityIn } from './places';
import { goodsAtEnd } from './words';

const ELSEWHERE = patternOf('elsewhere');

const GOODS = patternOf('goods');

const TERMS = patternsOf('term');
const EMPTY_WORDS = wordingOf('empty words');
/** Whether a clause says more than the facts that are read from it. */
function isNote(clause: string, named: readonly string[]): boolean {
  if (namesPerson(clause) || QUESTION.test(clause)) return false;
  const facts = Object.values(factsIn([clause])).join();
  // "现货3天，订做30天" has two lead times.
  const isFact = facts && (clause.match(/\d+/g) ?? []).every((number) => facts.includes(number));
  if (isFact && !PER_VARIANT.test(clause)) return false;
  let rest = named.reduce(
    (text, words) => text.replace(words, ''),
    /没|不/.test(clause) ? clause : clause.replaceAll(CERTIFICATES, ''),
  );
  for (let city = cityIn(rest); city; city = cityIn(rest)) rest = rest.replace(city, '');
  return rest.replace(EMPTY_WORDS, '').length > 1;
}

const UNREAL = wordingOf('unreal');

export const correctedAmount = (text: string): string | undefined => CORRECTION.exec(text)?.[1];
/** Puts corrected amounts into the last text that has one with the same unit. The newest text comes first. */
function withCorrections([text, ...earlier]: readonly string[]): string[] {
  if (text === undefined) return [];
  const [, amount, unit = ''] = CORRECTION.exec(text) ?? [];
  if (!amount) return [text, ...withCorrections(earlier)];
  const former = new RegExp(String.raw`\d[\d.,]*(?=\s*${unit})`);
  const at = earlier.findIndex((one) => former.test(one));
  return withCorrections(earlier.map((one, index) => (index === at ? one.replace(former, amount) : one)));
}

/** What an amount is about, with its unit: "M码 美" in "M码的0.08美金一片". */
const subjectOf = (clause: string): string | undefined =>
  /^(\D+?)(?:[的是都要]|现在|[改降涨][到成为]?)*\d[\d.,]*\s*(\D)/.exec(clause)?.slice(1).join(' ');

/** Reads what a user says about his company in chats: "我们在惠州，交期 35 天，有 FSC 认证". The newest text comes first. `general` are those that are not for a single buyer. */
export function readStatements(texts: readonly string[], general = texts) {
  const statements = withCorrections(
    general.filter((text) => understand(text).introduces || /[说写搞]错|应该是/.test(text)),
  ).map((text) => amountsInFigures(timesInDays(commasForBlanks(text))).replaceAll(UNREAL, ''));
  const facts: CompanyFacts = {};
  for (const statement of statements.toReversed()) {
    const text = statement
      .replaceAll(new RegExp(`[^，,。]*${PER_VARIANT.source}[^，,。]*`, 'g'), '')
      .replace(/[，,]记(?:一下|住)/, '')
      // "起订量改了，现在500就行"
      .replace(/^([^\d，,。]*)[，,](?=[^，,]*\d)/, '$1');
    const { payment } = facts;
    Object.assign(facts, factsIn([text, ...partsOf(text)]));
    if (payment && /[也还]/.test(text)) facts.payment = [...new Set([payment, facts.payment])].join('、');
  }
  const company = statements.map(companyNameIn).find(Boolean);
  const places = statements
    .flatMap(partsOf)
    .filter((clause) => !ELSEWHERE.test(clause))
    .map((clause) => clause.replaceAll(GOODS, ''));
  const city = [...places.filter((clause) => clause.includes('厂')), ...places, company ?? '']
    .map(cityIn)
    .find(Boolean);
  const certificates = findCertificates(statements.join('\n'));
  const subjects = new Set<string>();
  const clauses = statements.flatMap((text, at) =>
    partsOf(text).filter((clause) => {
      const subject = subjectOf(clause) ?? clause;
      const isOld =
        subjects.has(subject) ||
        TERMS.some((term) => term.test(clause) && statements.slice(0, at).some((one) => term.test(one)));
      subjects.add(subject);
      // "帮我列一下连锁店，前十大" asks for something.
      return (
        !isOld &&
        !/帮我|给我|^前|^给.*[写发]|^英文|^最好|^(?:现在|今年)?(?:正在|在)?(?:想|寻?找|开[发拓]|拓展)/.test(
          clause,
        )
      );
    }),
  );
  // "Simon Yu" and "Linyi Oakfield Flooring" need no more words in an introduction.
  const bare = statements.flatMap(partsOf).filter((one) => /^(?:[A-Z][a-z]+ )+[A-Z][a-z]+$/.test(one));
  const [contact, english] = [/^\w+ \w+$/, / .* /].map((kind) => bare.find((one) => kind.test(one)));
  const names = {
    ...onlyKnown({ contact, english }),
    ...readNames(texts.toReversed().flatMap((text) => partsOf(commasForBlanks(text)))),
  };
  const named = [
    company ?? '',
    ...Object.values(names),
    ...statements.flatMap((text) => findStatedGoods(text)?.name.split('、') ?? []),
  ];
  // What a mail should say is a selling point too: "把能机洗写上".
  const wished = general
    .filter((text) => /^(?:mail|plan)$/.test(understand(text, true).meanings[0]!))
    .flatMap((text) => partsOf(commasForBlanks(text)))
    .flatMap((clause) => (contentOf(clause) === clause ? [] : contentOf(clause)));
  return {
    wished,
    unwanted: texts
      .filter((text) => says('for all mails', text))
      .flatMap(clausesOf)
      .filter((clause) => patternOf('deletes').test(clause)),
    notes: clauses
      .filter((clause) => isNote(clause, named))
      .flatMap((clause) => clause.split(/(?<=\p{sc=Han})\s+|\s+(?=\p{sc=Han})/u))
      .filter((words) => isNote(words, named) && personInEnglish(words) !== (names.contact ?? '')),
    statements: clauses.filter(
      (clause) =>
        !/[想找]|客户|买家|市场/.test(clause) && goodsAtEnd(clause) !== clause && !namesPerson(clause),
    ),
    facts: { ...facts, ...onlyKnown({ city }) },
    names,
    ...onlyKnown({ company }),
    ...(Object.values(certificates).flat().length ? { certificates } : {}),
  };
}
