import { findMarkets } from '../../prospects/markets';
import type { Work } from './script';

/** Changes the countries in which the agent of this chat searches. */
export const changeMarket: Work = {
  label: '改目标市场',
  words: /目标市场[改换]/,
  script(reply, { text, agentSearch }) {
    const markets = findMarkets(text).map(({ name }) => name);
    reply.endSteps();
    if (!agentSearch)
      reply.say('目标市场是智能体的设置，请在智能体的对话里改。这里可以直接说要找哪个国家的客户。');
    else if (!markets.length) reply.say('改成哪个国家？例如：把目标市场改为法国');
    else
      reply
        .applyOutcome({ agentCountries: markets.join(',') })
        .say(`目标市场改成${markets.join('、')}了，任务配置里也能看到。说“开工”就按它找。`);
    return {};
  },
};
