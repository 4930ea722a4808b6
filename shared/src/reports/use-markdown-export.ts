import { useRef, useState } from 'react';
import {
  exportMarkdownDocument,
  FORMAT_NAMES,
  type ExportFormat,
} from '@/conversation/library/export-markdown';
import { useToast } from '@/design/theme';

/** Exports a text as a document and reports the result. One export at a time; `running` is its format. */
export function useMarkdownExport() {
  const toast = useToast();
  const [running, setRunning] = useState<ExportFormat | null>(null);
  const isBusy = useRef(false);
  /** `source` is the text, or a function that loads it. */
  const exportAs = async (
    format: ExportFormat,
    source: string | (() => Promise<string | undefined>),
    name: string,
  ) => {
    if (isBusy.current || (typeof source === 'string' && !source.trim())) return;
    isBusy.current = true;
    setRunning(format);
    try {
      const markdown = typeof source === 'string' ? source : await source();
      if (!markdown?.trim()) throw new Error('the text is missing');
      if (await exportMarkdownDocument(markdown, name, format))
        toast.success(`已导出 ${FORMAT_NAMES[format]}`);
    } catch (error) {
      console.warn('A report could not be exported:', error);
      toast.error(`导出 ${FORMAT_NAMES[format]} 失败，请稍后再试`);
    } finally {
      isBusy.current = false;
      setRunning(null);
    }
  };
  return { running, exportAs };
}
