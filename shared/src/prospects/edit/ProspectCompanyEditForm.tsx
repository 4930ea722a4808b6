import { useRef } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { Form, Section } from '@/design/screen';
import { isTouchOnly } from '@/platform/platform';
import { useOnceWhen } from '@/platform/use-once-when';
import type { ProspectCompanyEditFormProps } from './props';
import { CompanyFields } from './CompanyFields';
import styles from './edit.module.css';
import { ProspectKeyContactEditor } from './ProspectKeyContactEditor';
import { useEditForm } from './use-edit-form';

/** The form for a company and its contacts. Input is stored until it is saved or cancelled. */
export function ProspectCompanyEditForm(props: ProspectCompanyEditFormProps) {
  const { form, actions, save, cancel } = useEditForm(props);
  const box = useRef<HTMLDivElement>(null);
  const { takesFocus = false } = props;
  useOnceWhen(takesFocus && !isTouchOnly(), () => box.current?.querySelector('input')?.focus());
  const { now, errors, banner, isSaving } = form;
  async function submit() {
    const { activeElement: before } = document;
    const hasFieldErrors = await save();
    // The user may have moved on before the service responded.
    const hasMovedOn = ![before, document.body].includes(document.activeElement);
    if (hasFieldErrors && !hasMovedOn)
      box.current?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus();
  }
  return (
    <div ref={box} className={styles.edit}>
      <h2>编辑潜客资料</h2>
      <Form
        hasStickyFooter
        failure={banner}
        onSubmit={submit}
        buttons={
          <>
            <Button disabled={isSaving} onClick={cancel}>
              取消
            </Button>
            <Button
              type="submit"
              tone="primary"
              className={styles.save}
              disabled={isSaving}
              aria-label="保存"
              aria-busy={isSaving}
            >
              {isSaving ? <Spinner size={16} color="currentColor" /> : '保存'}
            </Button>
          </>
        }
      >
        <Section title="公司概况">
          <CompanyFields draft={now.company} errors={errors} actions={actions} />
        </Section>
        <ProspectKeyContactEditor contacts={now.contacts} errors={errors} actions={actions} />
      </Form>
    </div>
  );
}
