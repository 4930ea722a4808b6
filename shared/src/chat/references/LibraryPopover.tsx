import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { SLASH_LIST_MAX_HEIGHT, SlashFilePanel } from './SlashFilePanel';
import { useSlashPanel } from './use-slash-panel';

/** Search box, key hints and distances. */
const AROUND_LIST = 120;
const LEAST_ROOM = 140;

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
  const place = useRef<HTMLDivElement>(null);
  const [room, setRoom] = useState(SLASH_LIST_MAX_HEIGHT);
  // In a low window the panel must not cover the text that it was opened from.
  useLayoutEffect(() => {
    const top = place.current?.getBoundingClientRect().top ?? 0;
    if (open && top > 0) setRoom(Math.max(LEAST_ROOM, top - AROUND_LIST));
  }, [open]);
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
          maxHeight={Math.min(room, SLASH_LIST_MAX_HEIGHT)}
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
      <div ref={place}>{children}</div>
    </GeneralPopover>
  );
}
