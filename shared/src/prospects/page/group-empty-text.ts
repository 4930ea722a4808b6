interface Named {
  id: number;
  name?: string | null;
}
interface ChosenGroup {
  seaGroups: readonly Named[];
  activeSeaGroupId: number | null;
  outreachPools: readonly Named[];
  activeOutreachAgentId: number | null;
}

const nameIn = (all: readonly Named[], activeId: number): string | undefined => {
  const name = all.find(({ id }) => id === activeId)?.name?.trim();
  return name && `「${name}」`;
};

/** Returns the notice for an empty group or pool; undefined if none is selected. */
export function resolveProspectGroupEmptyText(chosen: ChosenGroup): string | undefined {
  if (chosen.activeSeaGroupId !== null) {
    const name = nameIn(chosen.seaGroups, chosen.activeSeaGroupId);
    return `${name || '该分组'}暂无潜客，可在「全部潜客」里把公司加入该分组。`;
  }
  if (chosen.activeOutreachAgentId === null) return undefined;
  return `${nameIn(chosen.outreachPools, chosen.activeOutreachAgentId) || '该触达池'}暂无潜客。`;
}
