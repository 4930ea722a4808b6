import { findMarkets, withoutPlaces } from '../../prospects/markets';
import { goodsAtEnd } from '../../trade/words';
import { OWN_CLAUSE } from './named-goods';
import buyerLines from './kinds-of-buyers.txt?raw';
import { says, wordingOf } from './wordings';

const [kinds = '', endings = '', fillers = ''] = buyerLines.trim().split('\n\n');
const anyOf = (words: string): string => words.trim().split(/\s+/).join('|');
/** Kinds of buyers that trade in any goods, and the words that ask for them if it is not their name. Long ones come first. */
export const KINDS = kinds.split('\n').map((line) => line.split(' = ') as [kind: string, words?: string]);

export const SEEKS = wordingOf('seeks customers');
const THEY = '(?:做|生产|加工|种植?|养殖?|搞|从事|经营)(?![得过了])';
/** The place of this word is filled by any customers: "找日本的电玩城". */
const SOUGHT = /找.*?\s的?([^\s的，]{2,})(?=$|\s)/;
/** "水泥厂", "做果冻的食品厂", "公立医院的供应商", "做水处理的", "汽配客户" */
const CUSTOMERS = new RegExp(
  `(?:(?:${THEY}|卖)[^\\s的]+的)?[^\\s的要了]*(?:${anyOf(endings)})(?:的\\S{2}商|(?=$|\\s|[的有要想来在会能都供买各或好吗吧呢、]|优先|客户|买家|采购|老板|代工|贴牌))|${THEY}[^\\s的]+的|(?<!\\S)[^\\s的有能要会好买用收]{3,}的客户|[^\\s的]{2,}(?:客户|买家|采购商)`,
);
const FILLERS = new RegExp(anyOf(fillers), 'g');

/** Whether a clause is about customers wanted. */
const asks = (clause: string): boolean =>
  !says('has customers', clause) && (SEEKS.test(clause) || findMarkets(clause).length > 0);

/**
 * Divides a request into what the user tells of himself and what he asks for, whatever their order: "找法国做沙发的工厂，我们供海绵".
 * Customers are where he looks for them; what comes before is about him.
 */
export function divide(text: string): { own: string; request: string } {
  const clauses = text
    .replaceAll(/\s*(\d+)\s*(?=[家个])/g, '$1')
    .replaceAll(/[，,\s]+(?:或者?|还有|以及)(?!没有)/g, '或')
    .split(
      /[，。,；;！!？?\n]+|(?<=\p{sc=Han})\s+|(?<=[^想要需帮我们请忙给先再没能怎么样何\s]{2})(?=[想要需帮我请忙给先再]*找(?![吗到过]))/u,
    )
    .filter((clause) => clause.trim());
  const isOwn = (clause: string, at: number) =>
    !asks(clause) &&
    (!clauses.slice(0, at).some(asks) ||
      goodsAtEnd(clause) === clause ||
      says('own certificate', clause) ||
      (OWN_CLAUSE.test(clause) && (clause.startsWith('我') || !CUSTOMERS.test(clause))));
  return {
    own: clauses.filter(isOwn).join('，'),
    request: clauses.filter((clause, at) => !isOwn(clause, at)).join('，'),
  };
}

/** The customers that a request describes, in its words: "做包装机械的客户"; '' if it describes none. */
export const customersIn = (request: string): string =>
  request
    .split('，')
    // "客户主要是汽车厂，找巴西的经销商"
    .toSorted((one, other) => Number(other.includes('找')) - Number(one.includes('找')))
    .map((clause) => {
      if (/^最好|^必须|^我们?(?!.*[想找要])/.test(clause)) return '';
      const words = withoutPlaces(clause);
      const described = words.replaceAll(FILLERS, ' ').replaceAll(/的\s+/g, '的');
      return (
        CUSTOMERS.exec(described)?.[0] ?? SOUGHT.exec(words.replaceAll(wordingOf('anybody'), ' '))?.[1] ?? ''
      );
    })
    .find((words) => words.length > 1 && !/^(?:公司|企业|厂家)$/.test(words)) ?? '';
