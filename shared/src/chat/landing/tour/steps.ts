import type { TourStep } from '@/conversation/tour';

/** Texts of the steps. */
export const STEP_TEXTS: Record<TourStep, { title: string; content: string }> = {
  box: {
    title: '澜策的对话框',
    content: '在对话框里打字，像聊天一样说出你的需求。澜策会帮你完成获客、背调、撰写开发信等一系列工作。',
  },
  findCustomers: {
    title: '跟着我试一试吧',
    content: '我们提供了获客、背调、开发信三大热门场景的快捷提问模板。点击任意模板，内容会自动填入对话框。',
  },
  send: {
    title: '补全画像',
    content: '模板填入后，在输入框里补充你想挖掘的客户行业、地区或其他筛选条件，然后点击发送。',
  },
  list: {
    title: '潜客列表',
    content:
      '挖掘结果会汇总到这张卡片中。将卡片在右侧展开，即可查看本次挖掘到的潜客基本信息。点击公司名称，可以进一步查看公司概况、关键联系人、AI 分析等详细信息。',
  },
  quote: {
    title: '追问',
    content: '点击「追问」按钮，该公司信息会自动添加到对话框的引用栏中。',
  },
  askAboutQuote: {
    title: '针对性提问',
    content: '引用成功后，在输入框中输入针对该公司的具体问题，例如发起背调、查询海关数据或撰写开发信等。',
  },
};

export const SEARCH_LABEL = '客户挖掘';
/** Appended to the text of the quick action with that name. */
export const TYPEWRITER_SUFFIX = ' 北美或欧洲地区的无线耳机进口商，需要有中国进口记录';
export const CHAT_WALKIT_DUE_DILIGENCE_PROMPT = '帮我对以上公司进行一次完整的背调。';
