import { ACCOUNTS } from '../account/seed';
import { html, HttpError, routes } from '../core';
import type { Fault } from '../core/faults';
import { sessions } from '../core/sessions';
import page from './page.html?raw';

/** Controls for developers and browser tests. */
export default routes((all) => {
  const on = all.root.open;
  on.get('/standin', () => html(page));
  on.get('/standin/state', ({ service, clock }) => ({
    now: new Date(clock.now()).toISOString(),
    accounts: ACCOUNTS,
    faults: service.faults.list,
    // Bodies and queries may hold codes and passwords, so they are left out.
    requests: service.requests
      .filter(({ path }) => !path.startsWith('/standin'))
      .map(({ body: _body, query: _query, ...shown }) => shown)
      .slice(-100)
      .toReversed(),
  }));
  on.post('/standin/faults', ({ body, service }) => {
    if (typeof body['path'] !== 'string') throw new HttpError(400, '请填写路径');
    service.faults.add(body as unknown as Fault);
    return { faults: service.faults.list };
  });
  on.delete('/standin/faults', ({ query, service }) => {
    service.faults.clear(query.get('path'));
    return { faults: service.faults.list };
  });
  on.post('/standin/clock', (call) => {
    call.clock.advance(call.number('advance', 0));
    return { now: call.world.time() };
  });
  on.post('/standin/sign-out', ({ world }) => {
    world.set(sessions, []);
    return {};
  });
  on.post('/standin/reset', ({ service }) => {
    service.reset();
    return {};
  });
});
