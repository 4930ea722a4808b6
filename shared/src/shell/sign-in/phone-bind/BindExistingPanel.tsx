import { Spinner } from '@/design/controls/loading';
import { readUtc } from '@/platform/time';
import { BackHeader } from './BackHeader';
import { CodeButton, CodeField, PhoneField, SubmitButton } from './fields';
import { usePhoneBindUpgrade } from './phone-bind-context';
import styles from './phone-bind.module.css';

/** Merges this account into the older account with the typed number. */
export function BindExistingPanel() {
  const { lookupResult, otpCode, isSubmitting, sendExistingOtp, submitExistingBind } = usePhoneBindUpgrade();
  const isReady = lookupResult !== null && otpCode.length === 6 && !isSubmitting;
  return (
    <>
      <BackHeader title="绑定旧账号" />
      <p>验证旧账号手机号后，当前账号将合并到旧账号。</p>
      <PhoneField onSubmit={() => lookupResult && sendExistingOtp()} />
      <Preview />
      <div className={styles.row}>
        <CodeField
          onSubmit={() => {
            if (isReady) void submitExistingBind();
          }}
        />
        <CodeButton onPress={sendExistingOtp} disabled={!lookupResult} />
      </div>
      <SubmitButton text="确认绑定" isReady={isReady} onPress={submitExistingBind} />
    </>
  );
}

/** Formats the date of a registration; returns an invalid date as it is. */
const formatCreatedAt = (value: string): string => readUtc(value)?.toLocaleDateString('zh-CN') ?? value;

function Preview() {
  const { isLookingUp, lookupResult } = usePhoneBindUpgrade();
  if (isLookingUp)
    return (
      <div className={styles.looking} role="status">
        <Spinner size={14} />
        正在查询账号信息...
      </div>
    );
  if (!lookupResult) return null;
  const { avatar, nickname, masked_phone, created_at } = lookupResult;
  return (
    <div className={styles.account}>
      {avatar ? (
        <img src={avatar} alt="" />
      ) : (
        <span className={styles.initial} aria-hidden>
          {Array.from(nickname || '?')[0]?.toUpperCase()}
        </span>
      )}
      <div>
        <strong>{nickname || '未命名用户'}</strong>
        <span>{masked_phone}</span>
        {created_at ? <span>注册时间：{formatCreatedAt(created_at)}</span> : null}
      </div>
    </div>
  );
}
