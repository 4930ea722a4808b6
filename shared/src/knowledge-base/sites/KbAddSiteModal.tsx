import { useState } from 'react';
import { GeneralFormField } from '@/design/controls/field';
import { Spinner } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { KbBadge, KbButton, KbCancelButton, KbIcon, KbModalError, KbModalNote, KbTextField } from '../kit';
import type { KbAddSiteModalProps } from './props';
import styles from './sites.module.css';

/** Adds a web site. The service may ask to confirm that it belongs to the same company. */
export const KbAddSiteModal = (props: KbAddSiteModalProps) => (props.visible ? <Dialog {...props} /> : null);

const Note = ({ children }: { children: string }) => (
  <KbModalNote>
    <span className={styles.note}>
      <KbIcon name="globe" size={15} />
      {children}
    </span>
  </KbModalNote>
);

function Dialog(props: KbAddSiteModalProps) {
  const { phase, usedSites, maxSites, evidence, error, onClose, onSubmit, onConfirm } = props;
  // Kept during the confirmation, because a refused one returns to the address field.
  const [url, setUrl] = useState('');
  const isVerifying = phase === 'verifying';
  const canSubmit = url.trim() !== '' && !isVerifying;
  const submit = () => (canSubmit ? onSubmit(url) : undefined);
  // Not closable while verifying: the response may require a confirmation.
  const dialog = { visible: true, onClose, closable: !isVerifying, width: 420 };

  if (phase === 'confirm')
    return (
      <GeneralModal
        // A dialog of its own, so that another press of "添加站点" does not confirm it.
        key="confirm"
        {...dialog}
        title="确认是同一家公司吗"
        description="两个站点的信息对得上，但证据还不够多，需要你确认一下。"
        formContent={
          <div className={styles.dialog}>
            {evidence.map(({ page, quote }) => (
              <div key={page + quote} className={styles.evidence}>
                <p>
                  <KbIcon name="globe" size={13} />
                  <span className="sw-one-line">来自 {page}</span>
                </p>
                <p>“{quote}”</p>
              </div>
            ))}
            {evidence.length ? null : <p>这次没拿到可以在页面上核对的原文。</p>}
            <Note>确认后只登记这一站；点「开始补充」才会按站分配页数抓取。每个库只能手动确认一个站。</Note>
          </div>
        }
        actions={
          <>
            <KbCancelButton />
            <KbButton label="确认添加" variant="primary" onPress={onConfirm} />
          </>
        }
      />
    );
  return (
    <GeneralModal
      {...dialog}
      title="添加来源站点"
      description="先确认这个站和企业档案里是同一家公司。"
      formContent={
        <div className={styles.dialog}>
          <GeneralFormField label="站点网址">
            <KbTextField
              isAddress
              value={url}
              onChange={setUrl}
              onSubmit={submit}
              editable={!isVerifying}
              takesFocus
            />
          </GeneralFormField>
          <div className={styles.urlHint}>
            子域、www、http/https 都算同一个站。
            <KbBadge label={`已用 ${usedSites}/${Math.max(1, maxSites)} 个`} />
          </div>
          {isVerifying ? (
            <Checking />
          ) : (
            <Note>添加只登记站点，不会立刻抓取；点「开始补充」才会按站分配页数抓取。已有的站不会重抓。</Note>
          )}
          {error && !isVerifying ? <KbModalError text={error} /> : null}
        </div>
      }
      actions={
        <>
          <KbCancelButton disabled={isVerifying} disabledLook="muted" />
          <KbButton
            label={error ? '重试' : '添加站点'}
            variant="primary"
            loading={isVerifying}
            loadingLabel="正在校验…"
            disabled={!canSubmit}
            disabledLook="muted"
            onPress={submit}
            testID="kb-add-site-submit"
          />
        </>
      }
    />
  );
}

const Checking = () => (
  <div className={styles.checking} role="status">
    <Spinner size={18} />
    <div>
      <strong>正在校验身份…</strong>
      <p>正在打开站点 → 正在抓取页面证据 → 正在判断是不是同一家</p>
      <p>
        正在核对这个站和库里站点是不是同一家公司。老库第一次加站要先读懂现有站点，可能要等几十秒，先别关这个窗口。
      </p>
    </div>
  </div>
);
