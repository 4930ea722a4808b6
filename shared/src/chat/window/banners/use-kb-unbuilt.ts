import { useEffect, useState } from 'react';
import { getKnowledgeBaseOverview } from '@/knowledge-base/overview';

/** True once the service has said that the enterprise profile is not built; null while nobody knows. */
export function useKnowledgeBaseUnbuilt(): boolean | null {
  const [isUnbuilt, setUnbuilt] = useState<boolean | null>(null);
  useEffect(() => {
    let isCurrent = true;
    void getKnowledgeBaseOverview().then(({ data, error }) => {
      if (isCurrent) setUnbuilt(error === undefined && !data.binding);
    });
    return () => {
      isCurrent = false;
    };
  }, []);
  return isUnbuilt;
}
