import { useEffect, useState } from 'react';
import { apiCall } from '@/core/http';

/** True once the service has said that the enterprise profile is not built; null while nobody knows. */
export function useKnowledgeBaseUnbuilt(): boolean | null {
  const [isUnbuilt, setUnbuilt] = useState<boolean | null>(null);
  useEffect(() => {
    let isCurrent = true;
    void apiCall<{ data?: { binding?: unknown } }>('/kb/overview').then(({ data, error }) => {
      if (isCurrent) setUnbuilt(!error && data?.data !== undefined && !data.data.binding);
    });
    return () => {
      isCurrent = false;
    };
  }, []);
  return isUnbuilt;
}
