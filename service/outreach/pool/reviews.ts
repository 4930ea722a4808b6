import { defineData, HOUR, remove, type World } from '../../core';
import { mailsOfMember } from '../mails/mails';
import { personalReplies } from '../mails/status';
import type { PoolMember, StoredReview } from '../records';
import { companyOfMember, members } from './members';
import { sampleStateOf } from './sample-members';
import { reasonFor } from './target-profile';

type NewReview = Omit<StoredReview, 'id' | 'created_at'>;

const forCompany = ({ agent_id, company_basic_id }: PoolMember) => ({
  agent_id,
  companies: [{ company_basic_id, reason: '', score: 0.8 }],
});

/** Proposes a handover after the customer replied. */
export const handoffReview = (world: World, member: PoolMember): NewReview => {
  const reply = personalReplies(mailsOfMember(world, member)).at(-1);
  return {
    ...forCompany(member),
    kind: 'outreach_complete',
    title: '客户回复了邮件',
    summary: reply?.insight?.summary ?? '对方已经回复，建议由你亲自跟进。',
    suggestion: reply?.insight?.next_suggestion ?? '',
    message_excerpt: reply?.text ?? '',
  };
};

/** The pending proposal that the user takes over, if there is one. */
export const findHandoffReview = (world: World, member: PoolMember): StoredReview | undefined =>
  reviewsOf(world, member).find(({ kind }) => kind === 'outreach_complete');

/** Proposes to return the company after all mails stayed without a reply. */
export const returnReview = (member: PoolMember): NewReview => ({
  ...forCompany(member),
  kind: 'outreach_reject',
  title: '没有收到回复',
  summary: '全部邮件已发出，一直没有收到回复。',
  suggestion: '先退回公海，下个采购季再联系。',
});

/** Tells the user what the assistant needs before it can write mails. */
export const DETAILS_MISSING = '邮件要写你的产品和署名。请先在「聊天」里说“填写我的资料”。';

/** Reports why there are no mails, by default that no contact has a mail address. */
export const failedPlanReview = (member: PoolMember, summary = '没有找到可用的联系人邮箱。'): NewReview => ({
  ...forCompany(member),
  kind: 'outreach_reject',
  title: '开发计划未能生成',
  summary,
  suggestion: '补充后重新规划，或退回公海。',
  plan_failure: true,
});

export const fillReview = (agent_id: number, companies: StoredReview['companies']): NewReview => ({
  agent_id,
  companies,
  kind: 'outreach_pool_fill',
  title: `推荐 ${companies.length} 家新客户`,
  summary: '这些公司符合你的目标画像，确认后开始规划。',
  suggestion: '',
});

/** Proposals that await the user's decision. */
export const reviews = defineData('outreach-reviews', ({ world, ago }): StoredReview[] => {
  let id = 400;
  const open: StoredReview[] = [];
  const add = (review: NewReview, hoursAgo: number) =>
    open.push({ ...review, id: (id += 1), created_at: ago(hoursAgo * HOUR) });
  const all = world.get(members);
  const proposed = all.filter((member) => sampleStateOf(member) === 'proposed');
  if (proposed[0]) {
    const companies = proposed.map((member, index) => {
      const company = companyOfMember(world, member);
      return {
        company_basic_id: member.company_basic_id,
        reason: company ? reasonFor(company) : '',
        score: 0.93 - index * 0.06,
      };
    });
    add(fillReview(proposed[0].agent_id, companies), 2);
  }
  for (const member of all) {
    const state = sampleStateOf(member);
    if (state === 'replied') add(handoffReview(world, member), 1 + (member.id % 3));
    if (state === 'no reply') add(returnReview(member), 5);
    if (state === 'unreachable') add(failedPlanReview(member), 26);
  }
  return open;
});

export const addReview = (world: World, review: NewReview, created_at = world.time()): void =>
  void world.get(reviews).push({ ...review, id: world.nextId('outreach-review'), created_at });

export const reviewsOf = (world: World, { agent_id, company_basic_id }: PoolMember): StoredReview[] =>
  world
    .get(reviews)
    .filter(
      (review) =>
        review.agent_id === agent_id &&
        review.companies.some((company) => company.company_basic_id === company_basic_id),
    );

/** Removes a company from all open reviews, after a decision or when it leaves the pool. */
export function closeReviews(world: World, member: PoolMember): void {
  for (const review of reviewsOf(world, member))
    review.companies = review.companies.filter(
      (company) => company.company_basic_id !== member.company_basic_id,
    );
  remove(world.get(reviews), ({ companies }) => !companies.length);
}

export const companyNameOf = (world: World, member: PoolMember): string =>
  companyOfMember(world, member)?.display_name ?? '';
