import { useId, type CSSProperties, type ReactNode } from 'react';
import {
  ignoreSecondClick,
  OverlayPortal,
  useBackdropPress,
  useDialog,
  useIgnoreRepeatedClick,
} from '../../overlay';
import { NextStepButton } from '../step-button/NextStepButton';
import { classes } from '../style';
import { CloseDialogContext } from './close-dialog';
import { DialogClose } from './DialogClose';
import styles from './modal.module.css';
import { useSheetDrag } from './useSheetDrag';

export interface GeneralModalProps {
  visible: boolean;
  /** Called when the user dismisses the dialog; the caller then sets `visible` to false. */
  onClose: () => void;
  /** "form" shows `formContent`; "confirm" does not. */
  type?: 'form' | 'confirm' | (string & {});
  title?: string | undefined;
  titleCenter?: boolean;
  description?: ReactNode;
  formContent?: ReactNode;
  confirmText?: string;
  cancelText?: string;
  onConfirm?: () => unknown;
  confirmDisabled?: boolean;
  confirmButtonColor?: string | undefined;
  confirmTextColor?: string;
  confirmBorderColor?: string;
  cancelButtonColor?: string;
  cancelButtonTextColor?: string;
  cancelButtonBorderColor?: string;
  singleButton?: boolean;
  showButton?: boolean;
  /** Replaces the two buttons. */
  actions?: ReactNode;
  actionsAlign?: 'end' | 'center';
  animationType?: 'fade' | 'none' | 'slide';
  fromBottom?: boolean;
  width?: number | string | undefined;
  maxWidth?: number | string | undefined;
  height?: number | string | undefined;
  maxHeight?: number | string | undefined;
  contentPadding?: number;
  glass?: boolean;
  /** Blurs the page behind the dialog. */
  blursPage?: boolean;
  /** Has no effect here; only native phone clients hide the on-screen keyboard. */
  disableContentTouchDismiss?: boolean;
  /** Shows the ✕, and lets Escape and a press beside the dialog close it. 取消 always does. */
  closable?: boolean;
  /** An action is running: until it ends, the dialog can be neither confirmed nor closed. */
  isBusy?: boolean;
  borderRadius?: number;
  webZIndex?: number | undefined;
  suppressInitialBackdropPressMs?: number;
  /** The accessible name of a dialog without a title. */
  accessibilityLabel?: string;
}

/** The base of all dialogs: a card over the dimmed page, or a bottom sheet. */
export function GeneralModal(props: GeneralModalProps) {
  return props.visible ? (
    <OverlayPortal layer={props.webZIndex ?? 'modal'} fades={props.animationType !== 'none'}>
      <Dialog {...props} />
    </OverlayPortal>
  ) : null;
}

function Dialog(props: GeneralModalProps) {
  const {
    onClose,
    title,
    fromBottom = false,
    animationType = 'fade',
    contentPadding = 24,
    glass = false,
    closable = true,
    isBusy = false,
    borderRadius = fromBottom ? 20 : 12,
    suppressInitialBackdropPressMs = 0,
    width,
    maxWidth,
    height,
    maxHeight,
    accessibilityLabel,
  } = props;
  const titleId = useId();
  const dismiss = closable && !isBusy ? onClose : undefined;
  const dialog = useDialog({
    name: accessibilityLabel,
    titleId: title ? titleId : undefined,
    onDismiss: dismiss,
  });
  const pressBackdrop = useBackdropPress(true, suppressInitialBackdropPressMs, dismiss);
  const drag = useSheetDrag(dismiss);
  const ignoreRepeatedClick = useIgnoreRepeatedClick();

  const size: CSSProperties = fromBottom
    ? {}
    : {
        minWidth: `min(${typeof width === 'string' ? width : `${width ?? 420}px`}, 95%)`,
        maxWidth: maxWidth ?? '95%',
        width,
        height,
        maxHeight: maxHeight ?? (height === undefined ? undefined : 'none'),
      };
  const padding = contentPadding ? `${fromBottom ? 0 : 24}px 16px ${contentPadding}px` : undefined;
  return (
    <div
      onClickCapture={ignoreRepeatedClick}
      className={classes(
        styles['layer'],
        fromBottom && styles['low'],
        props.blursPage && styles['blurred'],
        styles[animationType],
      )}
    >
      {/* A sibling of the card, so that a text selection that ends outside of the card does not count as a click. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles['backdrop']} data-testid="modal-backdrop" onClick={pressBackdrop} />
      <div
        {...dialog}
        onClickCapture={(event) => ignoreSecondClick(event.currentTarget)}
        className={classes(
          styles['card'],
          fromBottom && styles['sheet'],
          glass && styles['glass'],
          !fromBottom && height === undefined && styles['scrolls'],
        )}
        style={{
          borderRadius: fromBottom ? `${borderRadius}px ${borderRadius}px 0 0` : borderRadius,
          ...size,
        }}
      >
        {fromBottom ? (
          <div className={styles['grip']} {...drag}>
            <i />
          </div>
        ) : null}
        <CloseDialogContext value={onClose}>
          <div className={styles['content']} style={{ padding }}>
            {title ? <TitleBar {...props} title={title} closable={closable} id={titleId} /> : null}
            {props.description ? <div className={styles['description']}>{props.description}</div> : null}
            {(props.type ?? 'form') === 'form' && props.formContent ? (
              <div className={styles['form']}>{props.formContent}</div>
            ) : null}
            {(props.showButton ?? true) ? <Buttons {...props} /> : null}
          </div>
        </CloseDialogContext>
      </div>
    </div>
  );
}

function TitleBar({
  id,
  title,
  titleCenter,
  closable,
  isBusy,
  onClose,
}: {
  id: string;
  title: string;
  titleCenter?: boolean;
  closable: boolean;
  isBusy?: boolean;
  onClose: () => void;
}) {
  return (
    <div className={styles['titleBar']}>
      {titleCenter && closable ? <span className={styles['balance']} /> : null}
      <h2 id={id} className={classes(styles['title'], titleCenter && styles['centered'])}>
        {title}
      </h2>
      {closable ? <DialogClose disabled={isBusy} onClick={() => onClose()} /> : null}
    </div>
  );
}

function Buttons({
  actions,
  actionsAlign = 'end',
  singleButton = false,
  confirmText = '确认',
  cancelText = '取消',
  onConfirm,
  onClose,
  confirmDisabled = false,
  isBusy = false,
  confirmButtonColor,
  confirmTextColor,
  confirmBorderColor,
  cancelButtonColor = 'var(--c-bg-1)',
  cancelButtonTextColor = 'var(--c-text-1)',
  cancelButtonBorderColor = 'var(--c-border-1)',
}: GeneralModalProps) {
  const confirm = {
    text: confirmText,
    onPress: () => onConfirm?.(),
    disabled: confirmDisabled || isBusy,
    backgroundColor: confirmButtonColor,
    textColor: confirmTextColor,
    borderColor: confirmBorderColor,
    paddingVertical: 12,
  };
  const standard = singleButton ? (
    <NextStepButton {...confirm} flex />
  ) : (
    <>
      <NextStepButton
        text={cancelText}
        disabled={isBusy}
        onPress={() => onClose()}
        backgroundColor={cancelButtonColor}
        textColor={cancelButtonTextColor}
        borderColor={cancelButtonBorderColor}
        borderRadius={8}
        paddingVertical={12}
      />
      <NextStepButton {...confirm} borderRadius={8} />
    </>
  );
  return (
    <div className={classes(styles['buttons'], actionsAlign === 'center' && styles['middle'])}>
      {actions ?? standard}
    </div>
  );
}
