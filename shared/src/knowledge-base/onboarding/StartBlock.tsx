import { useEffect, useRef, useState } from 'react';
import { defineDraft } from '@/core/auth/define-draft';
import { SegmentedControl } from '@/design/controls/segments';
import { useKeepUncovered } from '@/design/overlay';
import { KbButton, KbIcon, KbModalError, KbTextField } from '../kit';
import { UPLOAD_FACTS, WEBSITE_FACTS } from './content';
import { KbOnboardingUploadPanel } from './KbOnboardingUploadPanel';
import styles from './start.module.css';
import type { KbOnboardingSource, OnboardingViewProps } from './props';

const SOURCES = [
  { value: 'website', label: '从官网开始', testID: 'kb-onboarding-source-website' },
  { value: 'uploads', label: '从文件开始', testID: 'kb-onboarding-source-uploads' },
] as const;

/** The typed address. Not stored on the device, because it is not needed once the knowledge base exists. */
const useAddressDraft = defineDraft<string>('first_site', () => null);

/** Creates the first knowledge base from a web site or files; guests get a button to sign in. */
export function StartBlock(props: OnboardingViewProps) {
  const {
    guestPreview,
    buildGiftPromo,
    onPressBuildGiftPromo,
    onGuestStart,
    initialSource = 'website',
  } = props;
  const [source, setSource] = useState<KbOnboardingSource>(initialSource);
  const { value: url = '', save: setUrl } = useAddressDraft('own');
  const block = useRef<HTMLDivElement>(null);
  // The form must be visible after a failed attempt, with its error, and while files are selected or uploaded.
  const [isResumed] = useState(url !== '' || source === 'uploads');
  useEffect(() => {
    if (isResumed) block.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isResumed]);
  return (
    <div ref={block} className={styles.start}>
      {buildGiftPromo ? <KbPromoBanner onPress={onPressBuildGiftPromo} /> : null}
      {guestPreview ? (
        <div className={styles.guest}>
          <KbButton
            label="开始建立企业档案"
            variant="primary"
            icon="arrow-right"
            iconPosition="right"
            testID="kb-onboarding-guest-start"
            onPress={() => onGuestStart?.()}
          />
          <p>登录后录入企业官网或上传资料，澜策会整理成你的企业档案。</p>
        </div>
      ) : (
        <>
          <SegmentedControl label="从哪里开始" segments={SOURCES} value={source} onChange={setSource} />
          {source === 'website' ? (
            <Website {...props} url={url} onChange={setUrl} takesFocus={isResumed} />
          ) : (
            <Uploads {...props} />
          )}
        </>
      )}
      <ul className={styles.facts}>
        {(source === 'website' ? WEBSITE_FACTS : UPLOAD_FACTS).map(({ icon, text }) => (
          <li key={text}>
            <KbIcon name={icon} size={13} />
            {text}
          </li>
        ))}
      </ul>
    </div>
  );
}

type WebsiteProps = OnboardingViewProps & {
  url: string;
  onChange: (url: string) => void;
  takesFocus: boolean;
};
function Website(props: WebsiteProps) {
  const { url, onChange, takesFocus, busy, writesDisabled = false, error, onSubmit } = props;
  const [addressBox, setAddressBox] = useState<HTMLElement | null>(null);
  useKeepUncovered(addressBox);
  const submit = () => {
    if (!busy) onSubmit([url.trim()].filter(Boolean));
  };
  return (
    <div className={styles.website}>
      <p>
        <strong>官网地址</strong>
        <small>一次只填一个官网；建好之后可以在概览里继续添加其他站点</small>
      </p>
      <div ref={setAddressBox} className={styles.address}>
        <KbIcon name="globe" size={16} />
        <KbTextField
          isAddress
          isBare
          value={url}
          onChange={onChange}
          onSubmit={submit}
          takesFocus={takesFocus}
          editable={!busy && !writesDisabled}
          accessibilityLabel="你们的官网（必填）"
          testID="kb-onboarding-url-0"
        />
        <small>官网</small>
        <KbButton
          label={busy ? '正在接入…' : '开始整理'}
          variant="primary"
          icon="arrow-right"
          iconPosition="right"
          disabled={busy || writesDisabled}
          onPress={submit}
        />
      </div>
      {error ? <KbModalError text={error} /> : null}
    </div>
  );
}

function Uploads({ uploadPanel, busy, writesDisabled = false, onUploadUnavailable }: OnboardingViewProps) {
  if (uploadPanel) return <KbOnboardingUploadPanel {...uploadPanel} writesDisabled={writesDisabled} />;
  return (
    <div className={styles.guest}>
      <KbButton
        label="上传公司资料建立企业档案"
        icon="file"
        disabled={busy || writesDisabled}
        testID="kb-onboarding-upload"
        onPress={() => onUploadUnavailable?.()}
      />
      <p>没有官网也可以：产品手册、公司介绍、报价单都行（PDF / Word / 表格 / 图片）</p>
    </div>
  );
}

const KbPromoBanner = ({ onPress }: { onPress: (() => void) | undefined }) => (
  <div className={styles.promo} data-testid="kb-onboarding-build-gift-banner">
    <span>
      <KbIcon name="sparkles" />
    </span>
    <div>
      <strong>首次建立企业档案，送澜策会员</strong>
      <p>5 天会员 + 300 小鱼干 · 每位用户限一次</p>
    </div>
    <button
      type="button"
      role="link"
      aria-label="查看首次建立企业档案送会员活动规则"
      onClick={() => onPress?.()}
    >
      活动规则 →
    </button>
  </div>
);
