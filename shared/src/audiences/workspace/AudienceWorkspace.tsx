import { buildAgentHubUrl, navigateAgentUrl } from '@/agents/address';
import { getAgentResults } from '@/agents/calls/runs';
import { useReading } from '@/core/reading';
import { ContentCard, Loaded, Page } from '@/design/screen';
import type { AudienceWorkspaceProps } from '../props';

interface Found {
  id: number;
  display_name: string;
}

/** What an audience has found. */
export function AudienceWorkspace({ agentId, agentName }: AudienceWorkspaceProps) {
  const results = useReading(['audience results', agentId], async () =>
    getAgentResults<Found>(agentId, { bucket: 'all' }),
  );
  const { data, ...reading } = results;
  return (
    <Page title={agentName} onBack={() => navigateAgentUrl(buildAgentHubUrl())}>
      <ContentCard>
        <Loaded reading={{ ...reading, data: data?.items }} name="客户">
          {(companies) => (
            <ul aria-label="客户">
              {companies.map(({ id, display_name }) => (
                <li key={id}>{display_name}</li>
              ))}
            </ul>
          )}
        </Loaded>
      </ContentCard>
    </Page>
  );
}
