import { Copy } from 'lucide-react';
import { useState, type Ref } from 'react';
import { Button } from '@/design/controls/button';
import { SegmentedControl } from '@/design/controls/segments';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { useToast } from '@/design/theme';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import {
  normalizeOutreachBody,
  resolveDefaultLang,
  type CompanyOutreachEmail,
  type OutreachLang,
} from './outreach-email';
import styles from './profile.module.css';

interface Props {
  outreachEmail: CompanyOutreachEmail;
  ref: Ref<HTMLElement>;
}

/** The mail drafted for a company, in the original or translated. */
export function CompanyOutreachEmailSection({ outreachEmail, ref }: Props) {
  const original = normalizeOutreachBody(outreachEmail.body);
  const zh = normalizeOutreachBody(outreachEmail.body_zh);
  // A new draft resets the language.
  const draft = JSON.stringify([original, zh]);
  const [chosen, setChosen] = useState<{ draft: string; lang: OutreachLang }>();
  const lang = chosen?.draft === draft ? chosen.lang : resolveDefaultLang(original, zh);
  const text = lang === 'zh' ? zh : original;
  const toast = useToast();

  async function copy() {
    const isCopied = text !== undefined && (await copyTextCrossPlatform(text).catch(() => false));
    if (isCopied) toast.success('开发信已复制');
    else toast.error('复制失败，请稍后重试');
  }
  return (
    <section ref={ref} className={styles.divided}>
      <header className={styles.mailHead}>
        <h3>开发信</h3>
        <div>
          <Button size="small" tone="quiet" Icon={Copy} disabled={!text} onClick={() => void copy()}>
            复制开发信
          </Button>
          <SegmentedControl
            label="开发信语言"
            size="small"
            className={styles.languages}
            value={lang}
            onChange={(next) => setChosen({ draft, lang: next })}
            segments={[
              { value: 'original', label: '原文', disabled: !original },
              { value: 'zh', label: '译文', disabled: !zh },
            ]}
          />
        </div>
      </header>
      {text ? <p className={styles.mail}>{withBreaks(text)}</p> : null}
    </section>
  );
}
