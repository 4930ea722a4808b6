import { clausesOf } from '../../edit-requests/read-request';
import { claimInEnglish } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { translateGoods } from '../../trade/words';
import { readOffer } from './offers';

/** How a mail should be written. */
export const STYLE =
  /短|太长|别(?:显得|像|太)|简洁|精简|[三3] ?句|正式|客气|礼貌|热情|自然|[口语]气|随意|[别不]要?[写提说报放]/;

/** Says so if a request wants another language. */
export const onlyEnglish = (request: string): string =>
  /[德法西葡俄日韩意阿][国拉]?[语文]|西班牙语/.test(request)
    ? '我只会写英文，要别的语言，请先用翻译工具转一遍，再请人看看。'
    : '';

/** Words between a request for a mail and what the mail should say. */
const BEFORE_CONTENT =
  /^.*?(?:提到|提一?下|介绍(?:一?下)?|(?<=^|[，,、\s])说(?:一?下)?|说(?:一?下|明(?!书)|说|清楚|(?=我们))|讲(?:一?下|讲|清楚)|强调|突出|重点是?|主要是?|写上|写明|加上|加一?[句点]|告诉(?:他们?|对方|客户)?|回复(?:他们?|对方|客户)?[：:，,]|[：:])/s;

const WRITE = /[写发来].*[封信]|[封信].*[写发来]|写给|开发信|邮件|跟进|催|提醒/;
/** Clauses about the mail itself. */
const ABOUT_MAIL = new RegExp(
  `${WRITE.source}|收件人|称呼|署名|我[叫是]|[英中德法西]文|每家|每个(?!月|国)|[两几][家个]|第.{1,2}家|分别|回[复信]?$|^[A-Za-z' -]+$|${STYLE.source}`,
);

interface Wishes {
  /** In English. */
  sentences: string[];
  /** What the user wants the mail to say, but has no English yet. */
  unknown: string[];
}

/** "二月去展会" for "再加上二月去展会". */
export const contentOf = (clause: string): string => clause.replace(BEFORE_CONTENT, '');

/** The clauses that a first mail should say: "样品免费" in "给第一家写一封开发信，提到样品免费". */
export function contentsOf(request: string): string[] {
  const clauses = clausesOf(request);
  const at = clauses.findIndex((clause) => WRITE.test(clause));
  return clauses.slice(Math.max(at, 0)).flatMap((clause) => {
    const content = contentOf(clause);
    const isGoods = translateGoods(content.replace(/^(?:我们|公司)的?/, '')) !== undefined;
    return isGoods || (content === clause && ABOUT_MAIL.test(clause)) ? [] : content;
  });
}

/** Writes what the user wants a mail to say: "样品免费", "交期 30 天". */
export function readWishes(contents: readonly string[], trade: Trade): Wishes {
  const clauses = contents.flatMap((clause) => {
    const parts = clause.split(/[、和]/);
    return claimInEnglish(clause, trade) || !parts.every((part) => /\p{sc=Han}{2}|[A-Z]{2}/u.test(part))
      ? clause
      : parts;
  });
  const said = readOffer(clauses, trade);
  return {
    sentences: [...new Set(said.flatMap(({ english }) => english ?? []))],
    unknown: said.flatMap(({ clause, english }) => (english ? [] : clause)),
  };
}

/** Tells the user what a mail does not say yet. */
export const describeUnknown = ({ unknown }: Pick<Wishes, 'unknown'>): string =>
  unknown.length
    ? `\n\n没有写进去：${unknown.map((words) => `“${words}”`).join('、')}。这几点的英文我还不会写，直接给我英文句子，例如“加上：We can visit you in May.”。`
    : '';
