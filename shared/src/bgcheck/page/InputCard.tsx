import { ArrowRight, Building2, ScanLine } from 'lucide-react';
import { useMemo } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralInput } from '@/design/controls/input';
import { readCompanyList } from '../rules/company-list';
import { canSubmitByQueue } from '../rules/queue';
import { useChecks, useChecksStore } from '../state/context';
import styles from './page.module.css';

const HOME_INPUT_PLACEHOLDER = `例如：Nordwind Leuchten GmbH / nordwind-leuchten.example / einkauf@nordwind-leuchten.example / 美国
多家公司请每行一个，系统会逐行识别`;

const MAX_LENGTH = 8000;

/** The input for companies, with buttons for files and prospects. */
export function InputCard() {
  const text = useChecks((state) => state.text);
  const { setText, switchView, startChecks } = useChecksStore().getState();
  const queue = useChecks((state) => state.queue);
  const { companies, likelyHeadings } = useMemo(() => readCompanyList(text), [text]);
  const count = companies.length;
  const fits = canSubmitByQueue(count, queue);
  // The input truncates longer texts, possibly within a name.
  const isTruncated = text.length >= MAX_LENGTH;
  return (
    <div className={styles.input}>
      <GeneralInput
        multiline
        value={text}
        onChangeText={setText}
        accessibilityLabel="输入需要背调的公司名、域名或邮箱"
        placeholder={HOME_INPUT_PLACEHOLDER}
        maxLength={MAX_LENGTH}
        showLimitLength={false}
        minHeight={84}
        maxHeight={220}
        fontSize={15}
        lineHeight={24}
        paddingVertical={4}
        paddingHorizontal={4}
        backgroundColor="transparent"
        focusBorder={false}
        borderRadius={8}
      />
      <div className={styles.ways}>
        <span>或者</span>
        <Button Icon={ScanLine} onClick={() => switchView('card')}>
          上传文件
        </Button>
        <Button Icon={Building2} onClick={() => switchView('prospect')}>
          从潜客选
        </Button>
        <span
          className={styles.count}
          role="status"
          data-exceeds={(count > 0 && !fits) || isTruncated || undefined}
        >
          {isTruncated ? `已满 ${MAX_LENGTH} 字，后面的内容没有放进来 · ` : ''}
          已识别 {count} 家{count > 0 && !fits ? ' · 超出队列剩余额度' : ''}
        </span>
        <Button
          tone="primary"
          className={styles.start}
          aria-label="开始背调"
          disabled={!fits}
          onClick={() => startChecks(companies, likelyHeadings)}
        >
          {count > 1 ? `开始背调 ${count} 家` : '开始背调'}
          <ArrowRight size={16} aria-hidden />
        </Button>
      </div>
    </div>
  );
}
