/*
 * Turns drag events on one element into additions to the upload store and tracks whether something
 * is being dragged over it. The listeners share one abort signal, so the cleanup returned from the
 * ref removes them together.
 */
import { useCallback, useState } from 'react';
import type { KbUploadStore } from './upload-store';
import { entriesFromDataTransfer } from './walk-drop';

/** Accepts dropped files and folders on the element that gets the ref `zone`. */
export function useDropZone(upload: KbUploadStore) {
  const [dragging, setDragging] = useState(false);
  const zone = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const listeners = new AbortController();
      // Enter and leave events of child elements bubble, so they are counted.
      let depth = 0;
      const listen = (
        name: 'dragenter' | 'dragover' | 'dragleave' | 'drop',
        handle: (event: DragEvent) => void,
      ) =>
        element.addEventListener(
          name,
          (event) => {
            // Without this, the browser would refuse the drop or open the file itself.
            event.preventDefault();
            event.stopPropagation();
            handle(event);
          },
          { signal: listeners.signal },
        );
      const count = (change: number) => {
        // Entering the zone and then a child gives 2; leaving the child gives 1, so the highlight
        // stays.
        depth = Math.max(0, depth + change);
        setDragging(depth > 0);
      };
      listen('dragenter', () => count(1));
      listen('dragover', () => setDragging(true));
      listen('dragleave', () => count(-1));
      listen('drop', ({ dataTransfer }) => {
        // No leave event follows a drop, so the count is reset here, even if the files are then
        // ignored.
        count(-depth);
        if (!dataTransfer || upload.getState().step) return;
        entriesFromDataTransfer(dataTransfer).then(
          ({ entries, ...rest }) => upload.add(entries, rest),
          () => upload.setError('读取文件夹失败，请重试'),
        );
      });
      return () => {
        listeners.abort();
        setDragging(false);
      };
    },
    [upload],
  );
  return { dragging, zone };
}
