import { Check, CircleAlert, RefreshCw, Sparkles } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './progress.module.css';

interface OutreachQuickStartProgressCardProps {
  mode: 'generating' | 'creating';
  source?: string;
  currentStepKey: string;
  errorMessage: string | null;
  onRetry: () => void;
  onSwitchManual: () => void;
}

const GENERATE_STEPS = [
  { key: 'reading', label: '读取数据来源', detail: '正在汇总企业档案或高匹配潜客特征' },
  { key: 'profiling', label: '提炼触达目标画像', detail: '识别目标市场、行业角色与排除边界' },
  { key: 'drafting', label: '组装开发信与签名草案', detail: '生成首封与跟进信结构及默认执行策略' },
];
const CREATE_STEPS = [
  { key: 'creating_agent', label: '1. 创建助手与邮件签名', detail: '保存助手配置并初始化发信策略' },
  {
    key: 'matching_prospects',
    label: '2. 智能匹配潜客入池',
    detail: '按目标画像从公海挑选符合条件的公司，完成后即进入工作台后台生成首轮计划',
  },
];
const SUBTITLES = {
  generating: '预计 10–20 秒 · 本次仅生成配置预览，不会直接创建助手、消耗额度或外发邮件',
  creating: '完成助手创建与首批潜客入池后立即进入工作台，首轮触达计划将在工作台后台自动生成并实时刷新',
};
/** The service reports these after the displayed steps; it generates plans in the background. */
const LATER_STEPS = new Set(['generating_plans', 'completed']);

/** Shows the progress of a draft or of a new assistant; after a failure also how to continue. */
export function OutreachQuickStartProgressCard(props: OutreachQuickStartProgressCardProps) {
  const { mode, source = 'kb', currentStepKey, onRetry, onSwitchManual } = props;
  const steps = mode === 'generating' ? GENERATE_STEPS : CREATE_STEPS;
  const error = props.errorMessage?.trim();
  const shownIndex = steps.findIndex(({ key }) => key === currentStepKey);
  const currentIndex = LATER_STEPS.has(currentStepKey) ? steps.length : Math.max(0, shownIndex);
  const title = {
    generating: `AI 正在依据${source === 'kb' ? '企业档案' : '当前潜客'}生成配置`,
    creating: '正在为你创建触达助手并入池',
  }[mode];
  return (
    <section className={styles.card} data-failed={error ? true : undefined} aria-live="polite">
      <header>
        {error ? <CircleAlert size={20} aria-hidden /> : <Sparkles size={20} aria-hidden />}
        <div>
          <h2>{error ? '生成遇到了一点问题' : title}</h2>
          <p>{SUBTITLES[mode]}</p>
        </div>
      </header>
      <ol>
        {steps.map(({ key, label, detail }, index) => {
          const state = error || index > currentIndex ? 'waiting' : index < currentIndex ? 'done' : 'running';
          return (
            <li key={key} data-state={state} aria-current={state === 'running' ? 'step' : undefined}>
              <i aria-hidden>
                {state === 'done' ? <Check size={12} strokeWidth={3} /> : null}
                {state === 'running' ? <Spinner size={12} /> : null}
              </i>
              <div>
                <strong>{label}</strong>
                <p>{detail}</p>
              </div>
            </li>
          );
        })}
      </ol>
      {error ? (
        <div className={styles.error} role="alert">
          <strong>无法完成自动生成</strong>
          <p>{error}</p>
        </div>
      ) : null}
      <footer>
        <Button onClick={onSwitchManual}>{error ? '改用手动填写' : '取消并改用手动填写'}</Button>
        {error ? (
          <Button tone="primary" Icon={RefreshCw} onClick={onRetry}>
            重新生成
          </Button>
        ) : null}
      </footer>
    </section>
  );
}
