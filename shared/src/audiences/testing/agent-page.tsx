import { render, screen, within } from '@testing-library/react';
import { useAgentStore } from '@/agents/store';
import { ToastComponent } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { press, pressText } from '@/testing/user';
import AgentPage from '../AgentPage';

/** Opens the hub with all audiences; returns their store. */
export async function openHub(): Promise<ReturnType<typeof useAgentStore>> {
  startRouter('/agent');
  let store: ReturnType<typeof useAgentStore> | undefined;
  function Page() {
    store = useAgentStore();
    return (
      <>
        <AgentPage />
        <ToastComponent />
      </>
    );
  }
  render(<Page />, { wrapper: ClientStores });
  await screen.findByText('拓展新客群');
  return store!;
}

/** Presses an item in the menu of an audience's card. */
export async function pressInMenu(audience: string, item: string): Promise<void> {
  await press(`更多操作：${audience}`);
  await pressText(item);
}

export const inDialog = async () => within(await screen.findByRole('dialog'));
