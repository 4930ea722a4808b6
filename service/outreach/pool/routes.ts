import { agentOf } from '../../agents/visible';
import { pageOf } from '../../core/resource';
import type { Routes } from '../../core/router';
import { enrolmentRoutes } from './enrolment';
import './life';
import { poolOf } from './members';
import { showMember } from './show';

export function poolRoutes(on: Routes): void {
  enrolmentRoutes(on);
  on.get('/agents/:id/outreach-pool', (call) => {
    const { items, total } = pageOf(call, poolOf(call.world, agentOf(call).id), 20, 200);
    return { data: { items: items.map((member) => showMember(call.world, member)), total } };
  });
}
