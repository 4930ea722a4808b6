import { KbButton, KbIcon } from '../kit';
import { SelectedFiles } from '../upload/SelectedFiles';
import { DropZone } from '../upload/DropZone';
import type { KbOnboardingUpload } from '../upload/types';
import styles from './start.module.css';

/** Creates a knowledge base from the company's own files. */
export function KbOnboardingUploadPanel(props: KbOnboardingUpload & { writesDisabled: boolean }) {
  const { state, busy, writesDisabled, chooseMenuOpen, ctaLabel } = props;
  const locked = busy || writesDisabled;
  return (
    <div className={styles.uploads}>
      <p>
        <strong>你们已有的资料</strong>
        <small>支持 PDF、Word、Excel、图片、文本等</small>
      </p>
      <DropZone {...props} locked={locked}>
        <button
          type="button"
          className={styles.choose}
          disabled={locked}
          aria-expanded={chooseMenuOpen}
          aria-label="点击选择文件或文件夹，也可以直接把文件或文件夹拖到这里"
          data-testid="kb-onboarding-upload-drop"
          onClick={props.onToggleChooseMenu}
        >
          <span>＋</span>
          把文件或文件夹拖到这里，或点一下选择
        </button>
        {chooseMenuOpen && !locked ? (
          <div>
            <KbButton
              label="选文件"
              small
              onPress={props.onChooseFiles}
              testID="kb-onboarding-choose-files"
            />
            <KbButton
              label="选文件夹"
              small
              onPress={props.onChooseFolder}
              testID="kb-onboarding-choose-folder"
            />
          </div>
        ) : null}
      </DropZone>
      <SelectedFiles {...props} locked={locked} />
      <div className={styles.send}>
        <KbIcon name="book" size={15} />
        <span>选好后会按这些资料整理企业档案</span>
        <KbButton
          label={ctaLabel}
          variant="primary"
          {...(busy ? {} : { icon: 'arrow-right', iconPosition: 'right' })}
          disabled={locked || !state.ready}
          onPress={props.onSubmit}
          testID="kb-onboarding-upload-submit"
        />
      </div>
    </div>
  );
}
