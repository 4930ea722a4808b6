import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import type { Reading } from '@/core/reading';
import { Button } from '@/design/controls/button';
import { Checkbox } from '@/design/controls/checkbox';
import { ControlGroup } from '@/design/controls/group';
import { EmptyNotice } from '@/design/controls/loading';
import { FormDialog } from '@/design/controls/modal';
import { Loaded } from '@/design/screen';
import { ScrollBox } from '../ScrollBox';
import styles from '../dialogs.module.css';

interface BatchJoinDialogProps<Target extends { id: number; name: string }> {
  title: string;
  hint: string;
  /** Name of the targets, for example "公海分组". */
  name: string;
  Icon: LucideIcon;
  targets: Reading<Target[]>;
  emptyText: string;
  /** Offered when there are no targets. */
  emptyAction?: ReactNode;
  /** Shown above the targets. */
  note?: ReactNode;
  chosen: Target | undefined;
  onChoose: (target: Target) => void;
  /** Whether none of the companies can join a pool, because they have no e-mail address. */
  isBlocked?: boolean;
  isBusy: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

/** Asks for the group or pool that several companies should join. It is selected first and then confirmed. */
export const BatchJoinDialog = <Target extends { id: number; name: string }>(
  props: BatchJoinDialogProps<Target>,
) => {
  const { name, Icon, chosen, isBusy, isBlocked = false } = props;
  return (
    <FormDialog
      visible
      isBusy={isBusy}
      onClose={props.onClose}
      title={props.title}
      width={520}
      foot={
        <Button
          tone="primary"
          className={styles.fullWidth}
          disabled={!chosen || isBusy || isBlocked}
          onClick={props.onConfirm}
        >
          {isBusy ? '提交中…' : '确认加入'}
        </Button>
      }
    >
      <div className={styles.content}>
        <p className={styles.hint}>{props.hint}</p>
        <ScrollBox maxHeight={360}>
          <h3 className={styles.title}>{name}</h3>
          {props.note}
          <Loaded
            reading={props.targets}
            name={name}
            loadingText="加载分组和触达池…"
            empty={<EmptyNotice text={props.emptyText}>{props.emptyAction}</EmptyNotice>}
          >
            {(targets) => (
              <ControlGroup role="group" label={name}>
                {targets.map((target) => (
                  <Checkbox
                    key={target.id}
                    className={styles.row}
                    label={target.name}
                    title={target.name}
                    mark={<Icon size={16} aria-hidden />}
                    checked={target.id === chosen?.id}
                    disabled={isBusy || isBlocked}
                    onChange={() => props.onChoose(target)}
                  />
                ))}
              </ControlGroup>
            )}
          </Loaded>
        </ScrollBox>
      </div>
    </FormDialog>
  );
};
