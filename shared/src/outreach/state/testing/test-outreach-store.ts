import { act, renderHook } from '@testing-library/react';
import { ClientStores } from '@/testing/client-stores';
import { agents } from '../../../../../service/agents/seed';
import { testService } from '../../../../../service/testing';
import { useOutreachContext } from '../../store';

const LUNA = 21;

/** Opens stores against a local service. Call it at the top of a test file. */
export function testOutreachStore() {
  const service = testService({ as: 'complete' });
  return {
    service,
    /** Opens an assistant's form in a new store. Returns a function that reads the store. */
    async open(id = LUNA) {
      const view = renderHook(() => useOutreachContext(), { wrapper: ClientStores });
      await act(() => view.result.current.loadAgentForEdit(id));
      return () => view.result.current;
    },
    /** Luna, as stored by the service. */
    storedAgent: () => service.world.get(agents).find(({ id }) => id === LUNA)!,
  };
}
