import { routes } from '../core/router';
import { poolRoutes } from './pool/routes';

export default routes((on) => {
  poolRoutes(on);
});
