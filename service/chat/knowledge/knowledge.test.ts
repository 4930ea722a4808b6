import { expect, test } from 'vitest';
import { requestAs } from '../../ask';
import { createService } from '../../core/service';
import { ENTRIES } from './entries';

/** Sends a question in a new chat and returns the answer. */
function newcomer() {
  const service = createService();
  const ask = requestAs(service, 'complete');
  const json = async (method: string, path: string, body?: unknown) =>
    (await (await ask(method, path, body)).json()).data;
  const answerTo = async (message: string): Promise<string> => {
    const { id } = await json('POST', '/chats', { name: '新对话' });
    await (await ask('POST', `/chats/${id}/messages?check=false`, { message })).text();
    return (await json('GET', `/chats/${id}/messages`)).at(-1).message;
  };
  return { ask, json, answerTo };
}
const APOLOGY = '答不好';

test('answers everything that the start page suggests', async () => {
  const { json, answerTo } = newcomer();
  type Suggestion = { title: string; prompt_text?: string; make_same_prompt?: string; item_type?: string };
  const batches: Suggestion[][] = [];
  for (let batch = 0; batch < 3; batch += 1) batches.push(await json('GET', '/content/quick-prompt/items'));
  const cases: Suggestion[] = await json('GET', `/content/explore/items?tag=${encodeURIComponent('案例')}`);
  const questions = [
    // A news item is a page, but its title is also a question that users type.
    ...batches.flat().map(({ prompt_text, title }) => prompt_text || title),
    ...cases.flatMap(({ make_same_prompt }) => make_same_prompt ?? []),
  ];
  expect(questions.length).toBeGreaterThan(12);
  for (const question of questions) expect(await answerTo(question), question).not.toContain(APOLOGY);
});

test('writes each ready-made letter, or asks for what it lacks', async () => {
  const { ask, json } = newcomer();
  const { id } = await json('POST', '/chats', { name: '新对话' });
  for (const { name } of ENTRIES.filter(({ area }) => area === 'mails')) {
    const response = await ask('POST', `/chats/${id}/messages?check=false`, { message: name });
    expect(await response.text(), name).not.toContain('服务内部错误');
  }
});

test.each([
  ['欧洲从哪个国家开始比较好？', /荷兰/],
  ['怎么进入欧洲市场？', /认证和关税/],
  ['第一次做外贸，从哪里开始？', /选一个国家、三款产品/],
  ['日本客户看重什么', /每批一致[\s\S]*PSE/],
  ['客户嫌贵怎么办', /和什么比/],
  ['信用证是什么意思', /客户的银行向你保证/],
  ['首单用什么付款方式安全？', /30% 定金/],
  ['羊毛地毯出口美国需要什么认证', /羊毛地毯[\s\S]*防火测试/],
  ['灯具出口德国要什么证书？', /RoHS[\s\S]*LUCID/],
  ['怎么防骗？', /定金/],
  ['2025年灯具的HS编码是多少？', /^(?![^]*\*\*2025\*\*)/],
  ['Where should I start in Europe?', /Germany/],
  // The point about what a question names comes first.
  ['英国还认CE吗', /^\*\*英国\*\*/],
  ['青岛到日本海运几天', /^\*\*日本、韩国\*\*：2–5/],
  ['我名单里有几家公司了', /^名单里现在有 \*\*\d+\*\* 家公司/],
  // Each part of a question is answered.
  ['广交会怎么报名，展位多少钱', /^(?=[^]*提交申请)[^]*展位通知/],
  ['货值1万2美金，走小柜，头一回合作，定金收多少', /30%/],
  // The question at the end of an introduction.
  ['我们是一家做冻干水果的工厂，草莓、芒果都有，以前只做国内，英国市场怎么样？', /英国近三年进口冻干水果/],
  ['卖瓷砖去哪个国家好', /^\*\*瓷砖\*\*先看/],
  ['巴西进口轮胎关税高吗', /轮胎进巴西/],
  // Without a place, it is another question than "欧盟海关数据能查吗".
  ['海关数据能查吗', /^能查到/],
  [
    '帮我翻译一下：我们的交货期是收到定金后30天',
    /^> Our lead time is 30 days after we receive the deposit\.$/m,
  ],
  [
    '帮我写个公司英文介绍，我们是2008年成立的，做注塑模具，有120个员工',
    /injection moulds[^]*2008[^]*120 employees/,
  ],
])('answers "%s" concretely', async (question, words) => {
  expect(await newcomer().answerTo(question)).toMatch(words);
});
