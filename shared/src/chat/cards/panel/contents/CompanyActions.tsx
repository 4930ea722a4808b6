import { Mail, Quote, ShieldCheck, UsersRound } from 'lucide-react';
import { Button } from '@/design/controls/button';
import styles from './company.module.css';

const NEXT_STEPS = [
  { label: '深度背调', icon: ShieldCheck, prompt: '请帮我对以上公司进行一次全面的背景调查' },
  { label: '定制开发信', icon: Mail, prompt: '请帮我针对以上公司定制对应的开发信' },
  { label: '找同类客户', icon: UsersRound, prompt: '请帮我寻找与以上公司类似的潜在客户' },
];

/** What the assistant can do with a company next. The words wait in the composer until the user sends them. */
export function CompanyActions({ onAsk }: { onAsk: (prompt: string) => void }) {
  return (
    <>
      <Button size="small" className={styles.main} Icon={Quote} onClick={() => onAsk('')}>
        追问
      </Button>
      {NEXT_STEPS.map(({ label, icon, prompt }) => (
        <Button size="small" key={label} Icon={icon} onClick={() => onAsk(prompt)}>
          {label}
        </Button>
      ))}
    </>
  );
}
