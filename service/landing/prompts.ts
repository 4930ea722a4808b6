import type { Trade } from '../trade/example';

/** A suggestion in an empty chat. The service returns one batch after the other. */
interface QuickPrompt {
  id: number;
  title: string;
  slot_order: number;
  item_type: 'PROMPT' | 'LINK';
  type_ext?: string;
  prompt_text?: string;
  link_url?: string;
  is_highlighted?: boolean;
}

/** Suggestions about the user's own goods and markets. */
export function promptBatches(base: string, { goods: [{ name }], markets }: Trade): QuickPrompt[][] {
  const [first = '德国', second = '法国'] = markets.map((market) => market.name);
  return [
    [
      {
        id: 12,
        title: `找 5 家正在换供应商的${first}${name}买家`,
        prompt_text: `帮我找 5 家近半年更换过中国供应商的${first}${name}进口商，按采购量从高到低排列`,
        item_type: 'PROMPT',
        type_ext: 'try',
        slot_order: 2,
        is_highlighted: true,
      },
      {
        id: 11,
        title: '欧盟电池新规对出口商意味着什么',
        link_url: `${base}/articles/欧盟电池新规对出口商意味着什么`,
        item_type: 'LINK',
        type_ext: 'news',
        slot_order: 1,
      },
      {
        id: 13,
        title: '客户说价格太高，怎么回？',
        // Without a text, the client sends the title.
        prompt_text: '',
        item_type: 'PROMPT',
        type_ext: 'ask',
        slot_order: 3,
      },
    ],
    [
      {
        id: 21,
        title: '第一次用？三分钟看懂怎么找客户',
        link_url: `${base}/articles/三分钟看懂怎么找客户`,
        item_type: 'LINK',
        type_ext: 'help',
        slot_order: 1,
      },
      {
        id: 22,
        title: '查一家公司值不值得合作',
        prompt_text: '对 Nordwind Leuchten GmbH 做背景调查，告诉我首单该不该给账期',
        item_type: 'PROMPT',
        type_ext: 'try',
        slot_order: 2,
      },
      {
        id: 23,
        title: '写一封三句话的开发信',
        prompt_text: `帮我写一封只有三句话的英文开发信，产品是${name}，收件人是${second}一家批发商的采购`,
        item_type: 'PROMPT',
        type_ext: 'template',
        slot_order: 3,
      },
      {
        id: 24,
        title: '海运费最近为什么涨了？',
        prompt_text: '海运费最近为什么涨了？对发往欧洲的小货量有什么影响',
        item_type: 'PROMPT',
        type_ext: 'ask',
        slot_order: 4,
      },
    ],
    [
      {
        id: 31,
        title: `${second}市场值得进入吗？`,
        prompt_text: `写一份${second}${name}市场报告，重点看关税和主要买家`,
        item_type: 'PROMPT',
        type_ext: 'ask',
        slot_order: 1,
      },
      {
        id: 32,
        title: '春季展会日历即将公布',
        // No page to open yet.
        link_url: '',
        item_type: 'LINK',
        type_ext: 'news',
        slot_order: 2,
      },
      {
        id: 33,
        title: '把展会名片变成跟进计划',
        prompt_text: '我在展会上收了一批名片，帮我排一个跟进顺序',
        item_type: 'PROMPT',
        type_ext: 'try',
        slot_order: 3,
      },
    ],
  ];
}
