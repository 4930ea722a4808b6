/*
 * A button that marks messages as read and stays disabled while its action runs.
 */
import { MailOpen } from 'lucide-react';
import { useState } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';

interface MarkReadButtonProps {
  className?: string | undefined;
  text: string;
  iconSize: number;
  /**
   * Has to return the promise of its request to keep the button disabled that long; with any other
   * value it is enabled again almost at once.
   */
  onPress: () => unknown;
}

/** Disabled until the service responds, so that a second press sends no second request. */
export function MarkReadButton({ className, text, iconSize, onPress }: MarkReadButtonProps) {
  const [isBusy, setBusy] = useState(false);
  const press = async () => {
    setBusy(true);
    await onPress();
    setBusy(false);
  };
  return (
    <GeneralPressable className={className} disabled={isBusy} onPress={press}>
      <MailOpen size={iconSize} aria-hidden />
      {text}
    </GeneralPressable>
  );
}
