import { findOr404 } from '../core/resource';
import { routes } from '../core/router';
import { files } from '../files/seed';
import { tradeOf } from '../trade/trade';
import { companyName, customsReport } from './report';

export default routes((on) => {
  /** The customs data behind a file of the library. */
  on.get('/tendata/:id', (call) => {
    const mine = call.world
      .get(files)
      .flatMap(({ user_id, meta }) =>
        user_id === call.me && meta.tendata_id ? [{ id: meta.tendata_id, name: meta.file_name }] : [],
      );
    const { id, name } = findOr404(mine, call.params['id'], '海关数据不存在');
    return {
      data: customsReport(companyName(name), id, call.me, call.world.time(), tradeOf(call.world, call.me)),
    };
  });
});
