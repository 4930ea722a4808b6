import { ROUTES } from '@/design/values/routes';
import { navigation } from '@/routing/navigation';
import { SLASH_LIST_MAX_HEIGHT, SlashFilePanel } from './SlashFilePanel';
import { useSlashPanel } from './use-slash-panel';

interface Props {
  open: boolean;
  /** The height that there is for the list. */
  room: number;
  /** A file was added to the message, or taken out of it. */
  onPicked: () => void;
  onClose: () => void;
}

/** The library's files, to be picked for the next message. */
export function LibraryPanel({ open, room, onPicked, onClose }: Props) {
  const { pick, ...library } = useSlashPanel(open);
  return (
    <SlashFilePanel
      {...library}
      open={open}
      maxHeight={Math.min(room, SLASH_LIST_MAX_HEIGHT)}
      onPick={(entry) => {
        if (pick(entry)) onPicked();
      }}
      onClose={onClose}
      onOpenFilePage={() => {
        onClose();
        navigation.navigate(ROUTES.KNOWLEDGE_BASE_FILES);
      }}
    />
  );
}
