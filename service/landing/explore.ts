import { HOUR } from '../core/clock';
import type { Call } from '../core/call';
import { shares } from '../sharing/seed';

/** Unsorted on purpose, with edge cases: blanks around a name, an empty name, a tag without items. */
export const TAGS = [
  { name: '案例', sort_order: 2 },
  { name: '精选', sort_order: 1 },
  { name: ' 活动 ', sort_order: 3 },
  { name: '行业资讯', sort_order: 4 },
  { name: '', sort_order: 5 },
  { name: '直播回放', sort_order: 6 },
];

type Item = Record<string, unknown>;

interface Case {
  title: string;
  summary: string;
  kind: string | null;
  tags: unknown[];
  /** What the user asks to get the same result. */
  prompt: string;
  /** The caption of the cover picture, if there is one. */
  cover?: string;
}
const CASES: Case[] = [
  {
    title: '十分钟找到 18 家法国太阳能灯买家',
    summary: '从一句话开始：哪些公司在进口、向谁买、先联系谁，连采购负责人的邮箱都排好了。',
    kind: '获客',
    tags: ['18 家公司', '11 个采购邮箱', '近一年有进口'],
    prompt: '帮我找法国的太阳能灯进口商，最好近一年从中国进过货',
    cover: '太阳能灯 · 法国',
  },
  {
    title: '下单之前，先看清这家法国公司',
    summary: '工商、诉讼、进口记录和付款习惯放在一份报告里，最后给出一句话结论：能不能合作，首单怎么收款。',
    kind: '背调',
    tags: ['资信报告', '付款建议'],
    prompt: '对 Lumière du Sud SARL 做背景调查，告诉我能不能合作',
  },
  {
    title: '每天早上，收到一批新的宠物用品买家',
    summary: '说一次要求，之后每天自动找，已经出现过的公司会自动去掉。',
    kind: '智能体',
    tags: ['每天 9 点', '自动去重', '  ', 5],
    prompt: '帮我找美国的宠物用品进口商，每天早上给我一批新的',
    cover: '宠物用品 · 美国',
  },
  {
    title: '一封让采购当天回复的开发信',
    summary:
      '先说对方的难处，再给一个具体的好处，最后只问一个问题。三次修改都在对话里，可以照着改成自己的产品。',
    kind: '开发信',
    tags: ['英文', '68 个词'],
    prompt: '帮我给德国的灯具采购写一封开发信，要让人当天就想回复',
  },
  {
    title: '23 张展会名片，变成一周的跟进计划',
    summary: '谁今天联系、谁下周问候、每个人说什么，一张表排清楚。',
    kind: '展会',
    tags: ['法兰克福'],
    prompt: '我在法兰克福展会收了 23 张名片，帮我排一个跟进顺序',
  },
  {
    title: '墨西哥五金市场：一份报告看懂',
    summary: '进口额、关税、主要买家和竞争对手，附上该从哪个品类开始。',
    kind: null,
    tags: [],
    prompt: '写一份墨西哥五金工具市场报告',
    cover: '五金工具 · 墨西哥',
  },
];

const picture = (base: string, caption: string, hue: number) =>
  `${base}/picture/${encodeURIComponent(caption)}?hue=${hue}`;
const article = (base: string, title: string) => `${base}/articles/${encodeURIComponent(title)}`;
const caseLink = (base: string, hash: string) =>
  `${base}/sharing?sharing_hash=${encodeURIComponent(hash)}&from=explore`;

/** The cases link to shared chats. A share may have been deleted, so the hash can be missing. */
function cases({ world, base }: Call): Item[] {
  const hashes = world.get(shares).map(({ meta }) => meta.hash);
  return CASES.map(({ title, summary, kind, tags, prompt, cover }, index) => ({
    id: 101 + index,
    card_type: 'CASE',
    title,
    summary,
    case_type: kind,
    tags,
    ...(cover ? { cover_image_url: picture(base, cover, 40 + index * 55) } : {}),
    make_same_prompt: prompt,
    share_url: caseLink(base, hashes[index] ?? 'gone'),
  }));
}

const withdrawn = ({ base }: Call): Item => ({
  id: 120,
  card_type: 'CASE',
  title: '波兰照明批发商：从名单到第一单',
  summary: '这个案例的分享已经被收回，打开时会说明。',
  case_type: '获客',
  tags: ['31 家公司'],
  make_same_prompt: '帮我找波兰的照明批发商，按年采购额从高到低排列',
  share_url: caseLink(base, 'case+gone/lance'),
});

function activity(call: Call, id: number, title: string, hours: number, more: Item = {}): Item {
  return {
    id,
    card_type: 'ACTIVITY',
    title,
    summary: '和其他出口商一起练，现场有人看你的开发信',
    cover_image_url: picture(call.base, '线上活动', 250 + id),
    link_url: article(call.base, title),
    activity_participant_count: 80 + id,
    activity_end_time: call.world.time(hours * HOUR),
    ...more,
  };
}

const link = ({ base }: Call, id: number, title: string, summary: string, more: Item = {}): Item => ({
  id,
  card_type: 'LINK',
  title,
  summary,
  cover_image_url: picture(base, '行业资讯', 150 + id * 23),
  link_url: article(base, title),
  ...more,
});

const slide = (base: string, title: string, subtitle: string, hue: number): Item => ({
  cover_image_url: picture(base, ' ', hue),
  link_url: article(base, title),
  title,
  subtitle,
});

/** Items that the client must leave out: each lacks a required field or has an unknown type. */
const unusable = (call: Call): Item[] => [
  { ...withdrawn(call), id: 191, share_url: `${call.base}/sharing` },
  { ...withdrawn(call), id: 192, make_same_prompt: '' },
  { id: 193, card_type: 'BANNER', banner_slides: [{ title: '没有图片' }] },
  activity(call, 194, '没有地址', 10, { link_url: null }),
  link(call, 195, '', '没有标题'),
  { id: 196, card_type: 'VIDEO', title: '还不认识的类型' },
];

const NEWS = [
  ['欧盟电池新规对出口商意味着什么', '明年起带电池的灯具也要登记'],
  ['红海航线恢复到几成？', '发往欧洲的货可以提前多少天订舱'],
  ['美国小额包裹免税取消之后', '跨境卖家怎么改道'],
  ['德国买家今年最在意的三件事', '交期、碳足迹和小批量'],
  ['RCEP 原产地证怎么开', '一张清单看懂要准备什么'],
  ['春季采购季开始了', '哪些品类从现在开始下单'],
  ['墨西哥上调 1400 个税号的关税', '五金和纺织影响最大'],
  ['法国扩大包装回收标识', '没有标识的货会被退回'],
  ['人民币结算在中东', '三家买家的真实做法'],
  ['怎样读懂一票提单', '从收货人看出谁是真正的买家'],
  ['印度 BIS 认证范围又变了', '照明产品需要重新送检'],
  ['英国买家为什么改用邮件询价', '平台之外的询盘在变多'],
  ['展会之后的黄金 48 小时', '什么时候联系最容易得到回复'],
  ['波兰正在成为新的分拨中心', '从那里发货能省几天'],
] as const;

/** The items of a tab. */
export function itemsOf(call: Call, tag: string): Item[] {
  const { base } = call;
  const [french, check, daily, mail, fair, mexico] = cases(call);
  switch (tag) {
    case '精选':
      return [
        french,
        {
          id: 201,
          card_type: 'BANNER',
          banner_slides: [
            slide(base, '智能触达开始内测', '让数字员工替你跟进客户', 170),
            slide(base, '看看同行怎么找客户', '六个真实案例，可以直接照着做', 265),
            slide(base, '企业档案上线了', '说一次产品，以后不用再介绍', 30),
          ],
        },
        daily,
        check,
        activity(call, 41, '开发信训练营', 30),
        mail,
        link(call, 51, NEWS[0][0], NEWS[0][1]),
        ...unusable(call),
      ] as Item[];
    case '案例':
      return [french, check, daily, mail, fair, mexico, withdrawn(call)] as Item[];
    case '活动':
      return [
        activity(call, 42, '今晚直播：一小时找到三家买家', 5, { tags: [' 直播 '] }),
        activity(call, 41, '开发信训练营', 30, { activity_participant_count: '120人' }),
        activity(call, 43, '广交会见面会', -48, { tags: ['已结束'] }),
        {
          id: 202,
          card_type: 'BANNER',
          banner_slides: [slide(base, '邀请同事一起用', '双方都得小鱼干', 200)],
        },
      ];
    case '行业资讯':
      return NEWS.map(([title, summary], index) => link(call, 60 + index, title, summary));
    default:
      return [];
  }
}
