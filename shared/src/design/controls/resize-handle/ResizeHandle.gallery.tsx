/*
 * Shows a column that can be resized between 120 and 320 px. `onMove` stores the width in state,
 * so the column and its number render again on each move.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { ResizeHandle } from './ResizeHandle';

export default {
  title: '调整宽度',
  states: {
    右边缘: function Column() {
      const [width, setWidth] = useState(200);
      return (
        <div style={{ position: 'relative', width, height: 80, background: 'var(--c-bg-3)' }}>
          {width} px
          <ResizeHandle
            label="调整宽度"
            edge="right"
            width={width}
            limits={() => ({ min: 120, max: 320 })}
            onMove={setWidth}
          />
        </div>
      );
    },
  },
} satisfies GalleryEntry;
