import { routes } from '../core/router';
import { draftRoutes } from './config/drafts';
import { featureRoutes } from './config/features';
import { quickStartRoutes } from './config/quick-start';
import { roadmapRoutes } from './config/roadmap';
import { writingRoutes } from './config/writing';
import { mailboxRoutes } from './mailboxes';
import { dashboardRoutes } from './mails/dashboard';
import { recordRoutes } from './mails/records';
import './pool/update-pools';
import { poolRoutes } from './pool/routes';
import { workbenchRoutes } from './workbench/routes';

const ROUTES = [
  poolRoutes,
  workbenchRoutes,
  recordRoutes,
  dashboardRoutes,
  mailboxRoutes,
  featureRoutes,
  draftRoutes,
  writingRoutes,
  roadmapRoutes,
  quickStartRoutes,
];

export default routes((on) => {
  for (const add of ROUTES) add(on);
});
