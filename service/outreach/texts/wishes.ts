import { patternOf } from '../../edit-requests/patterns';
import { asideIn } from '../../edit-requests/asides';
import { clausesOf, contentOf } from '../../edit-requests/read-request';
import type { Trade } from '../../trade/example';
import { translateGoods } from '../../trade/words';
import { factsInEnglish, saidAbout } from './facts';
import { hasEnglish, readOffer } from './offers';

export const STYLE = patternOf('style');
export const REMINDER = patternOf('reminder');

/** Says so if a request wants another language. */
export const onlyEnglish = (request: string): string =>
  /[德法西葡俄日韩意阿][国拉]?[语文]|西班牙语/.test(request)
    ? '我只会写英文，要别的语言，请先用翻译工具转一遍，再请人看看。'
    : '';

const WRITE = /[写发来].*[封信]|[封信].*[写发来]|写给|开发信|邮件|跟进|催|提醒/;
export const OURSELVES = patternOf('ourselves');
/** The clauses that a first mail should say: "样品免费" in "给第一家写一封开发信，提到样品免费". */
export function contentsOf(request: string): string[] {
  const clauses = clausesOf(request);
  const at = clauses.findIndex((clause) => WRITE.test(clause));
  return clauses.slice(Math.max(at, 0)).flatMap((clause) => {
    // "问他在哪买，能不能发图纸"
    const content = contentOf(contentOf(clause)).replace(/^(?=能不能|可不可以|要不要|是不是|有没有)/, '问');
    // "食品级硅胶" says what the goods are made of.
    const isGoods = translateGoods(content.replace(/^(?:我们|公司)的?/, '')) && !hasEnglish(content);
    const isAside = content === clause && (WRITE.test(clause) || asideIn(clause));
    return isGoods || OURSELVES.test(content) || isAside ? [] : content;
  });
}

/** Writes what the user wants a mail to say: "样品免费", "交期 30 天". */
export function readWishes(contents: readonly string[], trade: Trade) {
  // "价格" asks for what his profile says.
  const known = (wish: string, isWhole = false) => {
    // "附上我们的认证情况"
    const clause = wish.replace(/^(?:附上?|介绍)?(?:我们)?的?(?=..)/, '');
    return (
      (/^\p{sc=Han}{2,8}$/u.test(clause) &&
        !clause.startsWith('问') &&
        factsInEnglish(clause, trade).join(' ')) ||
      saidAbout(clause, trade, isWhole)
    );
  };
  const said = readOffer(contents, trade).map(({ clause, english }) => ({
    clause,
    english: (clause.length < 5 && known(clause, true)) || english || known(clause),
  }));
  return {
    sentences: [...new Set(said.flatMap(({ english }) => english ?? []))],
    /** What has no English yet. */
    unknown: said.flatMap(({ clause, english }) => (english ? [] : clause)),
  };
}

/** Tells the user what a mail does not say yet. */
export const describeUnknown = (unknown: readonly string[]): string =>
  unknown.length
    ? `没有写进去：${unknown.map((words) => `“${words}”`).join('、')}。这几点的英文我还不会写，直接给我英文句子，例如“加上：We can visit you in May.”。`
    : '';
