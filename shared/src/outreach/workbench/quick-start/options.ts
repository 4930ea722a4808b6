import { formatCount } from '@/platform/format-count';
import type { OutreachQuickStartReadiness } from '../../model/quick-start';
import type { OutreachQuickStartDraft, QuickStartSource } from './draft';
import { manualEntryLinkLabel, type QuickStartLayout } from './layout';

/** What a press on an option's link or button does. */
export type OptionAction = 'knowledge' | 'acquire' | 'scope' | 'form' | 'generate' | 'submit' | 'retry';
interface StartOption {
  key: QuickStartSource;
  title: string;
  badge: string;
  isWarning?: boolean;
  link: { label: string; action: OptionAction };
  description: string;
  /** The option cannot be used now. */
  isMuted?: boolean;
  /** Shown below the options while this one is selected. */
  footer: { label: string; action: OptionAction; isSoft?: boolean; caption: string };
}

interface OptionsInput {
  /** "failed": it could not be loaded. */
  readiness: OutreachQuickStartReadiness | 'failed' | undefined;
  draft: Pick<OutreachQuickStartDraft, 'companyBasicIds' | 'seaGroupIds'>;
  layout: QuickStartLayout;
  isFormShown: boolean;
}
const PREVIEW_FIRST = '点击生成后先展示配置预览 → 确认后才进入触达计划';
const UNKNOWN = {
  badge: '暂时未知',
  isWarning: true,
  isMuted: true,
  link: { label: '重试 ›', action: 'retry' },
  footer: { label: '重试', action: 'retry', isSoft: true, caption: '也可以选择「c. 手动填写」直接填写启动' },
} as const;

function knowledgeOption(readiness: OptionsInput['readiness']): StartOption {
  const option = { key: 'kb', title: 'a. 根据企业档案生成' } as const;
  if (readiness === 'failed') return { ...option, ...UNKNOWN, description: '企业档案状态加载失败' };
  if (readiness?.kb_ready)
    return {
      ...option,
      badge: '推荐 · 已就绪',
      link: { label: '查看档案 ›', action: 'knowledge' },
      description: '提取公司介绍、主营产品与核心卖点，AI 自动生成触达配置预览',
      footer: { label: '基于「企业档案」生成配置预览', action: 'generate', caption: PREVIEW_FIRST },
    };
  return {
    ...option,
    badge: readiness?.kb_building ? '档案构建中' : '尚未建立',
    isWarning: true,
    isMuted: true,
    link: { label: '去建立档案 ›', action: 'knowledge' },
    description: readiness?.kb_reason || '企业档案尚未完善；先建立企业档案可让 AI 写出更贴近你方实力的开发信',
    footer: {
      label: '先去建立企业档案 ›',
      action: 'knowledge',
      isSoft: true,
      caption: '建立企业档案后，AI 可自动提炼优势与卖点生成配置',
    },
  };
}

export function scopeLabel({ companyBasicIds, seaGroupIds }: OptionsInput['draft']): string {
  if (companyBasicIds.length) return `已选 ${companyBasicIds.length} 家潜客 ›`;
  return seaGroupIds.length ? `已选 ${seaGroupIds.length} 组公海 ›` : '选定范围 ›';
}
function prospectsOption({ readiness, draft }: OptionsInput): StartOption {
  const option = { key: 'prospects', title: 'b. 根据目前的潜客生成' } as const;
  if (readiness === 'failed') return { ...option, ...UNKNOWN, description: '可触达的潜客数加载失败' };
  // The user may also have picked companies that no assistant would choose itself.
  const count = (readiness?.eligible_prospect_count ?? 0) || draft.companyBasicIds.length;
  if (count > 0)
    return {
      ...option,
      badge: `${formatCount(count)} 位潜客`,
      link: { label: scopeLabel(draft), action: 'scope' },
      description: '分析现有潜客的行业分布、国家与关键联系人，反向生成针对性配置预览',
      footer: { label: '基于「当前潜客」生成配置预览', action: 'generate', caption: PREVIEW_FIRST },
    };
  return {
    ...option,
    badge: '0 位潜客',
    isWarning: true,
    isMuted: true,
    link: { label: '先去获客 ›', action: 'acquire' },
    description: '当前公海暂无可触达新潜客；可先去对话获客，或改用下方手动填写',
    footer: {
      label: '当前暂无潜客，先去获客 ›',
      action: 'acquire',
      isSoft: true,
      caption: '也可以选择「c. 手动填写」在右侧表单栏直接填写启动',
    },
  };
}

/** The three source options, depending on the user's data. */
export const startOptions = (input: OptionsInput): StartOption[] => [
  knowledgeOption(input.readiness),
  prospectsOption(input),
  {
    key: 'manual',
    title: 'c. 手动填写',
    badge: '仅目标画像必填',
    link: { label: manualEntryLinkLabel(input.layout, input.isFormShown), action: 'form' },
    description: '目标客户明确时选用；点击后从右侧滑出表单栏（含助手名、执行策略默认值）',
    footer: {
      ...(input.isFormShown
        ? { label: '请在右侧「手动填写栏」填写并启动 ›', action: 'submit', isSoft: true }
        : { label: '点击展开右侧「手动填写栏」 ›', action: 'form' }),
      caption: '可随时切回企业档案 / 当前潜客 AI 自动生成',
    },
  },
];
