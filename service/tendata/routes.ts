import { firstOr404, routes } from '../core';
import { files } from '../files/seed';
import { customsReport } from './report';

export default routes((on) => {
  /** The customs data behind a file of the library. */
  on.get('/tendata/:id', ({ world, me, params }) => {
    const isMeant = ({ meta }: { meta: { tendata_id?: number } }) => String(meta.tendata_id) === params['id'];
    const file = firstOr404(world.ownedBy(files, me), isMeant, '海关数据不存在');
    return { data: customsReport(world, file) };
  });
});
