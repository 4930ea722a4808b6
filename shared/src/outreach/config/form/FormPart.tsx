import { useRef, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import type { OutreachSectionKey } from '../../model/form-fields';

interface FormPartProps {
  section: OutreachSectionKey;
  onSectionLayout: ((section: OutreachSectionKey, offset: number) => void) | undefined;
  children: ReactNode;
}

/** Reports a section's offset in the form when it is laid out. */
export function FormPart({ section, onSectionLayout, children }: FormPartProps) {
  const box = useRef<HTMLDivElement>(null);
  useOnLayout(box, () => {
    const form = box.current?.closest('[data-outreach-form]');
    if (!box.current || !form) return;
    onSectionLayout?.(section, box.current.getBoundingClientRect().top - form.getBoundingClientRect().top);
  });
  return (
    <div ref={box} data-section={section}>
      {children}
    </div>
  );
}
