import type { GalleryEntry } from '@/design/gallery-entry';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { Stage } from '@/prospects/examples/example-lists';
import { OutreachProvider } from '../../store';
import { Drawer, useExampleSlots } from '../example-form';
import { OutreachFlowOverview } from '../flow/OutreachFlowOverview';
import { OutreachProspectListSection } from './OutreachProspectListSection';
import { OutreachTargetingSection } from './OutreachTargetingSection';
import type { OutreachProspectListSectionProps, OutreachTargetingSectionProps } from './props';

const GROUPS = [
  { id: 1, name: '默认公海', is_default: true, member_count: 12 },
  { id: 2, name: '欧洲照明进口商', member_count: 0 },
  { id: 3, name: '一个名字特别长的公海分组：2026 春季广交会认识的北美采购商与他们的代理', member_count: 3 },
];
const nothing = () => undefined;

type Props = Partial<OutreachProspectListSectionProps & OutreachTargetingSectionProps> & {
  width?: number;
  height?: number;
  mode?: 'profile' | 'fixed';
};

const Example = ({ width = 860, height = 1500, mode = 'fixed', ...more }: Props) => {
  const [{ prospect, schedule }, update] = useExampleSlots({
    prospect: { sea_group_ids: [1], targeting: { mode, countries: ['br', 'de'] } },
  });
  const [chosen] = prospect.sea_group_ids;
  const group = GROUPS.find(({ id }) => id === chosen);
  return (
    <Stage width={width} height={height}>
      <NavigationUIProvider>
        <OutreachProvider>
          <Drawer width={width - 2}>
            <div style={{ display: 'grid', gap: 12 }}>
              <OutreachProspectListSection
                seaGroups={GROUPS}
                seaGroupsLoading={false}
                selectedSeaGroupIds={prospect.sea_group_ids}
                prospectTotal={12345}
                selectedSeaGroupTotal={group?.member_count ?? null}
                onToggleSeaGroup={(id) => update({ prospect: { sea_group_ids: [id] } })}
                onSelectAllProspects={() => update({ prospect: { sea_group_ids: [] } })}
                onManageSeaGroups={nothing}
                onSeaGroupMembersChanged={() => Promise.resolve()}
                {...more}
              />
              <OutreachTargetingSection
                targeting={prospect.targeting}
                poolCapacity={schedule.pool_capacity}
                poolCapacityLimit={50}
                poolTierLabel="标准版"
                targetProfileDescription={prospect.target_profile_description}
                seaGroupTotal={group?.member_count ?? null}
                seaGroupName={group?.name ?? ''}
                seaGroupId={chosen ?? null}
                poolTotal={18}
                poolName="北美LED照明客户触达助手"
                poolAgentId={21}
                onUpdateTargeting={(targeting) => update({ prospect: { targeting } })}
                onPoolCapacityChange={(pool_capacity) => update({ schedule: { pool_capacity } })}
                onUpdateProspect={(change) => update({ prospect: change })}
                {...more}
              />
            </div>
          </Drawer>
        </OutreachProvider>
      </NavigationUIProvider>
    </Stage>
  );
};

export default {
  title: '触达助手：潜客来源与触达对象',
  wide: true,
  states: {
    流程总览: <OutreachFlowOverview />,
    '宽 860': <Example />,
    '宽 460，按画像': <Example width={460} height={2000} mode="profile" profileError hasError />,
    '没有潜客，公海也空': (
      <Example
        prospectTotal={0}
        selectedSeaGroupTotal={0}
        onGoAcquire={nothing}
        poolAgentId={null}
        poolTotal={0}
      />
    ),
    没有分组: <Example seaGroups={[]} selectedSeaGroupTotal={null} />,
    精简布局: (
      <Example
        width={700}
        height={1200}
        hideFlowPreview
        hideProfileInput
        allowAllProspects
        poolCapacityLimit={0}
      />
    ),
    只读: <Example readOnly />,
  },
} satisfies GalleryEntry;
