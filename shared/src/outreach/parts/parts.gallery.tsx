import { useState } from 'react';
import { Button } from '@/design/controls/button';
import type { GalleryEntry } from '@/design/gallery-entry';
import { AiGlowButton } from './AiGlowButton';
import { HighlightFlash } from './HighlightFlash';
import { EmailRecordsPeriodPicker } from './EmailRecordsPeriodPicker';
import { OutreachAgentChipsRow } from './OutreachAgentChipsRow';
import { OutreachBackToTopButton } from './OutreachBackToTopButton';
import { OutreachBackToWorkbenchButton } from './OutreachBackToWorkbenchButton';
import { OutreachEmailAddressPill } from './OutreachEmailAddressPill';
import { OutreachEmailRecordLinkButton } from './OutreachEmailRecordLinkButton';
import { OutreachEmailTrackingBadge } from './OutreachEmailTrackingBadge';
import { EMAIL_RECORD_PERIOD_OPTIONS, type PeriodValue } from './period';

const nothing = () => undefined;

function Period() {
  const [value, setValue] = useState<PeriodValue>({ period: 'all', start: '', end: '' });
  const { label = '' } = EMAIL_RECORD_PERIOD_OPTIONS.find((option) => option.value === value.period) ?? {};
  return (
    <EmailRecordsPeriodPicker
      value={value}
      label={value.period === 'custom' ? `${value.start} → ${value.end}` : label}
      onChange={(change) => setValue({ start: '', end: '', ...change })}
    />
  );
}
function Chips({ initialCount }: { initialCount: number }) {
  const [count, setCount] = useState(initialCount);
  return (
    <OutreachAgentChipsRow
      label={<span>查看：</span>}
      trailing={
        <Button size="small" onClick={() => setCount(count + 1)}>
          多一个
        </Button>
      }
    >
      {Array.from({ length: count }, (_, index) => (
        <Button key={index} size="small">
          助手 {index + 1}
        </Button>
      ))}
    </OutreachAgentChipsRow>
  );
}

function Flash() {
  const [nonce, setNonce] = useState(1);
  return (
    <HighlightFlash nonce={nonce}>
      <Button onClick={() => setNonce(nonce + 1)}>再闪一次</Button>
    </HighlightFlash>
  );
}

export default {
  title: '触达的小部件',
  states: {
    AI按钮: (
      <>
        <AiGlowButton label="AI修改" onPress={nothing} />
        <AiGlowButton label="AI修改" variant="plain" onPress={nothing} />
        <AiGlowButton label="AI修改" disabled disabledTooltip="还不能修改" onPress={nothing} />
      </>
    ),
    邮件状态: (
      <>
        <OutreachEmailTrackingBadge spec={{ kind: 'opened', label: '已打开 3 次' }} />
        <OutreachEmailTrackingBadge spec={{ kind: 'replied', label: '已回复' }} />
        <OutreachEmailTrackingBadge spec={{ kind: 'bounced', label: '已退信 · 需换联系人' }} />
        <OutreachEmailTrackingBadge spec={{ kind: 'unopened', label: '未打开' }} />
      </>
    ),
    地址与记录: (
      <>
        <OutreachEmailAddressPill email="anna.weber@nordwind-leuchten.example" />
        <OutreachEmailRecordLinkButton onPress={nothing} />
      </>
    ),
    周期: <Period />,
    闪烁: <Flash />,
    '助手，一行放得下': <Chips initialCount={2} />,
    '助手，放不下': <Chips initialCount={14} />,
    返回: (
      <div style={{ position: 'relative', height: 80 }}>
        <OutreachBackToWorkbenchButton onPress={nothing} />
        <OutreachBackToTopButton visible onPress={nothing} />
      </div>
    ),
  },
} satisfies GalleryEntry;
