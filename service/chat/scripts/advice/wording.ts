import { factsInEnglish } from '../../../outreach/texts/facts';
import type { Answers } from './topic';

/** Requests to word something. */
export const WORDING_TOPICS = {
  wording: `整段改写我在这里做不了，照这三步改，通常就够了：

1. **先删**：去掉 high quality、best price 这类没有信息量的词。
2. **再换**：把形容词换成数字，例如“交货快”改成“30 天交货”。
3. **后排**：买家最关心的一句放到最前面。

举个例子：

> 原文：We are a professional manufacturer with excellent quality.
>
> 改后：We ship 40,000 pieces a month. Last year, 3 in 1,000 came back.

改后的两句都能被验证。数字请换成你自己的。`,
  enquiry: ({ trade }) => `回复询盘最重要的是**快**和**具体**，可以先用这个版本：

> Hi,
>
> Thank you for your enquiry. Yes, we can supply this model. ${factsInEnglish('打样、交期', trade)} The price list is attached.
>
> Which quantity and delivery port should I quote for?

发送前附上报价单，并写上对方问到的型号。最后的问题请保留，它能帮你分辨真正要下单的买家。`,
} satisfies Answers;
