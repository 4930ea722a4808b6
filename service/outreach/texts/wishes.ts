import { asideIn } from '../../edit-requests/asides';
import { clausesOf, contentOf } from '../../edit-requests/read-request';
import { claimInEnglish, itemsOf } from '../../trade/claims';
import type { Trade } from '../../trade/example';
import { translateGoods } from '../../trade/words';
import { factsInEnglish, saidAbout } from './facts';
import { hasEnglish, readOffer } from './offers';

/** How a mail should be written. */
export const STYLE =
  /短|太长|别(?:显得|像|太)|简洁|精简|[三3] ?句|轻松|活泼|正式|客气|礼貌|热情|自然|直接|[口语]气|口吻|像朋友|推销|太销售|随意|[别不]要?[写提说报放]|介绍.{0,3}(?:我|咱|公司|工?厂)|[别不].*(?:一样|雷同)/;
/** Wishes for a second mail. */
export const REMINDER =
  /跟进|提醒(?!一?下?(?:他们?|她|对方|客户)[^，。一]{2})|催(?!化)|[没不](?:有|给)?(?:回(?!收)|理)|没动静|没消息|第[二三四]封|最后[那一]?封|再写一封/;

/** Says so if a request wants another language. */
export const onlyEnglish = (request: string): string =>
  /[德法西葡俄日韩意阿][国拉]?[语文]|西班牙语/.test(request)
    ? '我只会写英文，要别的语言，请先用翻译工具转一遍，再请人看看。'
    : '';

const WRITE = /[写发来].*[封信]|[封信].*[写发来]|写给|开发信|邮件|跟进|催|提醒/;
/** "介绍一下我们厂" and "把卖点写上" ask for no certain words. */
export const OURSELVES =
  /^(?:我们?|咱们?|公司|工?厂子?|自己|[的家]|产品|情况|优势|卖点|特点|实力|背景|一[次下])*$/;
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
  // "铜线电机、配件现货" are two claims.
  const clauses = contents.flatMap((clause) => {
    const items = claimInEnglish(clause, trade) ? [] : itemsOf(clause, trade);
    return items.length > 1 && items.every((item) => claimInEnglish(item, trade) ?? known(item))
      ? items
      : clause;
  });
  const said = readOffer(clauses, trade).map(({ clause, english }) => ({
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
