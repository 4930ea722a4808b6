import { useCallback, useState } from 'react';
import { useStore } from 'zustand';
import { navigation } from '@/routing/navigation';
import { recordSubmittedKbTask } from '../build/submitted-task';
import { KnowledgeBaseProductPage } from '../product/KnowledgeBaseProductPage';
import { useKnowledgeBaseStore } from '../store';
import type { KbOnboardingUpload, KbUploadSelection } from '../upload/types';
import { createKbUpload, ctaLabelOf } from '../upload/upload-store';
import { useDropZone } from '../upload/use-drop-zone';
import { useWindowState } from '../view/use-window-state';

const openRoute = (path: string) => navigation.navigate(path);

/** The screen behind every address of the knowledge base but a report's. It holds the one choice of files. */
export default function KnowledgeBasePage() {
  useWindowState();
  const directory = useKnowledgeBaseStore();
  const [refreshKey, setRefreshKey] = useState(0);
  const [upload] = useState(() =>
    createKbUpload((task) => {
      if (task) recordSubmittedKbTask(directory, task);
      setRefreshKey((now) => now + 1);
    }),
  );
  const { selection, step, uploadId, progress, status, error } = useStore(upload);
  /** The menu belongs to what was chosen when it was opened: it goes with the next files, also with dropped ones. */
  const [menuOf, setMenuOf] = useState<KbUploadSelection | null>(null);
  const chooseMenuOpen = menuOf === selection;
  const { dragging, zone } = useDropZone(upload);
  const choose = useCallback(
    (folder: boolean) => {
      setMenuOf(null);
      void upload.pick({ folder });
    },
    [upload],
  );

  const shown = { state: selection, busy: step !== null, progress, status, error };
  const onboarding: KbOnboardingUpload = {
    ...shown,
    ctaLabel: ctaLabelOf({ step, uploadId }),
    chooseMenuOpen,
    dragging,
    onToggleChooseMenu: () => setMenuOf(chooseMenuOpen ? null : selection),
    onChooseFiles: () => choose(false),
    onChooseFolder: () => choose(true),
    onRemove: upload.remove,
    onClear: upload.clear,
    onSubmit: upload.submit,
    onDropZoneRef: zone,
  };
  const dialog = {
    ...shown,
    dragging,
    onDropZoneRef: zone,
    pick: (folder: boolean) => void upload.pick({ folder, replaces: true }),
    remove: upload.remove,
    clear: upload.clear,
  };
  return (
    <KnowledgeBaseProductPage
      onboardingUpload={onboarding}
      supplementUpload={{ ...dialog, submit: upload.submit }}
      rebuildUpload={{ ...dialog, submit: upload.rebuild }}
      uploadDisabled={shown.busy}
      refreshKey={refreshKey}
      onOpenRoute={openRoute}
    />
  );
}
