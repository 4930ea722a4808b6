import { countOf, toNumber } from '../../edit-requests/read-request';

/** Words that name mails: "把第二、三封都", "其他的". */
export const MAILS =
  /[在把给]?(?:第[^封段句天个]+封|(?:最后一?|[这那每各]|前?[两三四五几])一?封|(?:所有|全部)的?邮件)(?:邮件|信)?(?:里面?|中(?!间)|[的都和跟、])*|(?<=^把?)(?:其[他余]|剩下|后面)的(?:[两几]封|邮件)?都?/g;
const NUMBERS = /(?<=第[^封段句天个]*)(?:\d+|[一二三四五六七八九])(?=[^封段句天个]*封)/g;
/** "其他的不要了", "只发第一封": the mails that are not named. */
export const OTHERS = /^(?:把?(?:其[他余]|剩下|后面)的|只[发留要]第)/;
/** What remains of "第三封不要了" without the mail. */
export const CANCELLED =
  /^(?:可以|[先就也都给把])*(?:不(?:要|发|用|需要|想)+|别发|删[掉除]?|[去砍]掉|取消)[给发了]*$|^只[发留要]$/;

/** The numbers of the mails that a request names, out of `all`; undefined if it names none. */
export const numbersNamedIn = (request: string, all: readonly number[]): number[] | undefined =>
  request.match(NUMBERS)?.map(toNumber) ??
  (/最后一?封|少发/.test(request)
    ? [Math.max(...all)]
    : /前.封/.test(request)
      ? all.filter((one) => one <= countOf(request, '封')!)
      : undefined);
