import { Button, type ButtonProps } from '../button';
import { useCloseDialog } from './close-dialog';

/** Closes the dialog that contains it. It takes no handler, so that "取消" cannot confirm or send anything. */
export function DialogCancel({ children = '取消', ...rest }: Omit<ButtonProps, 'onClick'>) {
  const close = useCloseDialog();
  return (
    <Button {...rest} onClick={() => close()}>
      {children}
    </Button>
  );
}
