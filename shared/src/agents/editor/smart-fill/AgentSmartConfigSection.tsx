import { Sparkles, X, Zap } from 'lucide-react';
import { useRef, useState } from 'react';
import { optionalData } from '@/core/reading';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralTextInput } from '@/design/controls/field';
import { Paperclip } from '@/design/icons';
import { useKbOverview } from '@/knowledge-base/use-kb-overview';
import type { AgentCreateRequest } from '../../model/record';
import {
  hasUserFilledAutofillFields,
  isUploading,
  MAX_SMART_CONFIG_FILE_MB,
  MAX_SMART_CONFIG_FILES,
  readCompanyUrl,
  type SmartConfigFile,
  type SmartFillMode,
} from '../../model/smart-fill';
import type { AgentSectionProps } from '../props';
import { AddFilesButton } from './AddFilesButton';
import { AgentAutofillMergeModal } from './AgentAutofillMergeModal';
import { SMART_FILL_HELP, SMART_FILL_HELP_WITH_PROFILE } from './help';
import styles from './smart-fill.module.css';
import { SmartFillTour } from './SmartFillTour';

interface Props {
  form: AgentCreateRequest;
  updateForm: AgentSectionProps['updateForm'];
  isFilling: boolean;
  files: readonly SmartConfigFile[];
  onAddFiles: (files: File[]) => void;
  onRemoveFile: (id: string) => void;
  onFill: (url: string, fileKeys: string[], mode: SmartFillMode) => void;
  /** Explains the smart fill, to users without agents. */
  walkitEnabled: boolean;
}

/** Starts a smart fill: from a web site, files or the knowledge base. */
export function AgentSmartConfigSection(props: Props) {
  const { form, updateForm, isFilling, files, walkitEnabled } = props;
  const overview = optionalData(useKbOverview());
  const hasProfile = overview?.onboarding === 'ready';
  const [isAsking, setAsking] = useState(false);
  const card = useRef<HTMLElement>(null);
  const company = readCompanyUrl(form);

  const fill = (mode: SmartFillMode) => {
    setAsking(false);
    props.onFill(
      company,
      files.flatMap(({ status, fileKey }) => (status === 'success' && fileKey ? [fileKey] : [])),
      mode,
    );
  };
  return (
    <section ref={card} className={styles.card} aria-label="自动填写">
      <h3>
        <Zap size={18} aria-hidden />
        自动填写
      </h3>
      <p>{hasProfile ? SMART_FILL_HELP_WITH_PROFILE : SMART_FILL_HELP}</p>
      <GeneralTextInput
        value={company}
        onChangeText={(source_url) => updateForm({ prompt_slots: { autofill_meta: { source_url } } })}
        placeholder="输入您的公司名或公司官网、独立站等公司相关的链接"
        accessibilityLabel="公司名或公司相关的链接"
        keyboardType="url"
        editable={!isFilling}
      />
      <div className={styles.upload}>
        <Paperclip size={16} color="currentColor" />
        <span>
          <span>上传产品资料（目录 / 规格书 / 认证报告）</span>
          <small>
            最多 {MAX_SMART_CONFIG_FILES} 个文件，每个不超过 {MAX_SMART_CONFIG_FILE_MB} MB
          </small>
        </span>
        <AddFilesButton
          remaining={MAX_SMART_CONFIG_FILES - files.length}
          disabled={files.length >= MAX_SMART_CONFIG_FILES || isFilling}
          onAdd={props.onAddFiles}
        />
      </div>
      {files.length ? (
        <ul className={styles.files}>
          {files.map(({ id, name, status, progress }) => (
            <li key={id} data-failed={status === 'failed' || undefined}>
              <span className={styles.file} title={name}>
                {name}
              </span>
              {status === 'failed' ? <small>上传失败</small> : null}
              {status === 'uploading' ? (
                <progress value={progress} max={100} aria-label={`${name}上传进度`} />
              ) : (
                <IconButton
                  Icon={X}
                  label={`移除${name}`}
                  disabled={isFilling}
                  onClick={() => props.onRemoveFile(id)}
                />
              )}
            </li>
          ))}
        </ul>
      ) : null}
      <Button
        Icon={Sparkles}
        className={styles.gradient}
        disabled={isFilling || isUploading(files) || !(hasProfile || company || files.length)}
        onClick={() => (hasUserFilledAutofillFields(form) ? setAsking(true) : fill('replace'))}
      >
        智能填写
      </Button>
      <AgentAutofillMergeModal visible={isAsking} onClose={() => setAsking(false)} onSelect={fill} />
      {walkitEnabled ? <SmartFillTour card={card} /> : null}
    </section>
  );
}
