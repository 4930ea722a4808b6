/*
 * Renders a `KbButton` that closes the surrounding dialog; `onPress` is left out of the props
 * because it is fixed here.
 */
import { useCloseDialog } from '@/design/controls/modal';
import { KbButton, type KbButtonProps } from './KbButton';

/** The `DialogCancel` of the knowledge base. */
export function KbCancelButton({ label = '取消', ...rest }: Omit<KbButtonProps, 'onPress'>) {
  const close = useCloseDialog();
  return <KbButton {...rest} label={label} onPress={() => close()} />;
}
