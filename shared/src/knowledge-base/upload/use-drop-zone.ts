import { useCallback, useState } from 'react';
import type { KbUploadStore } from './upload-store';
import { entriesFromDataTransfer } from './walk-drop';

/** Lets files and folders be dropped on the element that is handed to `zone`. */
export function useDropZone(upload: KbUploadStore) {
  const [dragging, setDragging] = useState(false);
  const zone = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const end = new AbortController();
      // Each element inside is entered and left as well.
      let depth = 0;
      const on = (
        name: 'dragenter' | 'dragover' | 'dragleave' | 'drop',
        handle: (event: DragEvent) => void,
      ) =>
        element.addEventListener(
          name,
          (event) => {
            event.preventDefault();
            event.stopPropagation();
            handle(event);
          },
          { signal: end.signal },
        );
      const count = (change: number) => {
        depth = Math.max(0, depth + change);
        setDragging(depth > 0);
      };
      on('dragenter', () => count(1));
      on('dragover', () => setDragging(true));
      on('dragleave', () => count(-1));
      on('drop', ({ dataTransfer }) => {
        count(-depth);
        if (!dataTransfer || upload.getState().step) return;
        entriesFromDataTransfer(dataTransfer).then(
          ({ entries, ...rest }) => upload.add(entries, rest),
          () => upload.tell('读取文件夹失败，请重试'),
        );
      });
      return () => {
        end.abort();
        setDragging(false);
      };
    },
    [upload],
  );
  return { dragging, zone };
}
