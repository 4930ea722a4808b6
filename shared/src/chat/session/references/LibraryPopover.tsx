import type { ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { SlashFilePanel } from './SlashFilePanel';
import { useSlashPanel } from './use-slash-panel';

interface Props {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** A file was added to the message, or taken out of it. */
  onPicked: () => void;
  /** The text area, above which the panel opens. */
  children: ReactNode;
}

/** The user's files, opened from the text. */
export function LibraryPopover({ open, onOpenChange, onPicked, children }: Props) {
  const { pick, ...library } = useSlashPanel(open);
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement="top-start"
      offset={8}
      allowFlip={false}
      matchTriggerWidth
      matchTriggerMinWidth={320}
      contentStyle={{ maxWidth: 560 }}
      triggerStyle={{ width: '100%' }}
      content={
        <SlashFilePanel
          {...library}
          open={open}
          onPick={(entry) => {
            if (pick(entry)) onPicked();
          }}
          onClose={() => onOpenChange(false)}
          onOpenFilePage={() => {
            onOpenChange(false);
            navigation.navigate(ROUTES.KNOWLEDGE_BASE_FILES);
          }}
        />
      }
    >
      {children}
    </GeneralPopover>
  );
}
