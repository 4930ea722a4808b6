import { Plus } from 'lucide-react';
import { buildAgentNewUrl, navigateAgentUrl } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useAgentContext } from '@/agents/store';
import { Button } from '@/design/controls/button';
import { AgentAvatar } from '@/design/icons-product';
import { ContentCard, ListRow, Loaded, Page, RowList } from '@/design/screen';

/** All audiences of the user. */
export function AudienceHub({ onSelect }: { onSelect: (agent: AcquisitionAgent) => void }) {
  const agents = useAgentContext((state) => state.agents);
  const isKnown = useAgentContext((state) => state.agentsLoaded);
  const failure = useAgentContext((state) => state.agentsFailure);
  const retry = useAgentContext((state) => state.refreshAgents);
  const create = (
    <Button tone="primary" Icon={Plus} onClick={() => navigateAgentUrl(buildAgentNewUrl())}>
      新建客群
    </Button>
  );
  return (
    <Page title="我的客群" actions={create}>
      <ContentCard holdsRows>
        <Loaded reading={{ data: isKnown ? agents : undefined, failure, retry }} name="客群">
          {(known) => (
            <RowList label="客群">
              {known.map((agent) => (
                <ListRow
                  key={agent.id}
                  name={agent.name}
                  leading={<AgentAvatar avatarUrl={agent.avatar_url ?? null} name={agent.name} size={36} />}
                  facts={[{ text: `${agent.audience_card?.customer_count ?? 0} 家客户` }]}
                  onOpen={() => onSelect(agent)}
                />
              ))}
            </RowList>
          )}
        </Loaded>
      </ContentCard>
    </Page>
  );
}
