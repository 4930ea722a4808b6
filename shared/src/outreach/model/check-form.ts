/*
 * Turns a form into a map of error messages by field path, plus a warning that does not make the
 * form invalid. The slots are first filled with defaults; then separate checks for accounts, mails
 * and capacity return findings, and the falsy ones are dropped before the map is built. The paths
 * must match those in `form-fields.ts`, because that list decides which error comes first on the
 * screen and which section it belongs to.
 */
import { resolveOutreachEmailAuthoringMode } from './authoring-mode';
import { mergeOutreachPromptSlots } from './default-form';
import type { OutreachForm, OutreachPromptSlots } from './form';
import { EMAIL_STEP_FIELD_PREFIX, type OutreachFormValidation } from './form-fields';
import { resolveOutreachPoolCapacity } from './pool-capacity';
import { parseEmailSourceTemplate, templateSourceBodyIsBlank } from './source-template';
import { resolveOutreachEmailDesignerSteps } from './stored-email-steps';
import { parseOutreachWorkHours } from './work-hours';

export interface OutreachFormValidationOptions {
  /** The short form asks for no mailbox, sea group, points or signature. */
  v2Minimal?: boolean;
  /** Without these lists the accounts are not checked. */
  validLinkedinAccountIds?: readonly number[];
  validEmailAccountIds?: readonly number[];
  /** Names of other assistants by the account that they use. */
  occupiedLinkedinAccountAgents?: ReadonlyMap<number, string>;
  /** The stored values before this edit; null for a new assistant. */
  originalLinkedinAccountId?: number | null;
  /** Not checked: assistants may share a mailbox. */
  originalEmailAccountId?: number | null;
  poolCapacityOriginal?: number | null;
  /** The membership's limit; null while unknown. */
  poolCapacityLimit?: number | null;
  poolTierLabel?: string;
  /**
   * Only 0 raises the warning about an empty group; null or a missing total raises none.
   */
  selectedSeaGroupTotal?: number | null;
}
/** An invalid field and its message; falsy when valid. */
type Finding = readonly [path: string, message: string] | false | null | undefined;

function checkAccounts(
  schedule: OutreachPromptSlots['schedule'],
  options: OutreachFormValidationOptions,
): Finding[] {
  const { channels, linkedin_account_id: linkedin, email_account_id: mailbox } = schedule;
  const { validLinkedinAccountIds, validEmailAccountIds } = options;
  const findings: Finding[] = [!channels.length && ['schedule.channels', '请至少选择一种触达渠道']];
  if (channels.includes('linkedin')) {
    const field = 'schedule.linkedin_account_id';
    // An assistant that keeps its stored account skips the test for occupancy, but the account
    // must still be in the list of valid ones.
    const isUnchanged = linkedin === options.originalLinkedinAccountId;
    const occupant = linkedin && !isUnchanged && options.occupiedLinkedinAccountAgents?.get(linkedin);
    // The branches exclude each other, so the field gets a single message. Without a list of valid
    // ids the optional call yields undefined, not false, and nothing is reported; an empty list
    // rejects any account.
    if (occupant) findings.push([field, `该LinkedIn已被智能体「${occupant}」使用，请更换其它账号`]);
    else if (!linkedin) findings.push([field, '请选择 LinkedIn 账号']);
    else if (validLinkedinAccountIds?.includes(linkedin) === false)
      findings.push([field, 'LinkedIn 账号不可用，请重新连接']);
  }
  if (channels.includes('email')) {
    const field = 'schedule.email_account_id';
    // The short form accepts a missing mailbox, but one that is set is still checked against the
    // list.
    if (!mailbox) findings.push(!options.v2Minimal && [field, '请选择邮箱账号']);
    else if (validEmailAccountIds?.includes(mailbox) === false)
      findings.push([field, '邮箱账号不可用，请重新连接']);
  }
  return findings;
}

function checkMails(slots: OutreachPromptSlots, v2Minimal?: boolean): Finding[] {
  const { email } = slots;
  const steps = resolveOutreachEmailDesignerSteps(slots);
  // Template mode returns before the test for the short form, so blank templates are errors there
  // too, while the signature is not checked in this mode.
  if (resolveOutreachEmailAuthoringMode(email.email_designer) === 'template')
    return steps.map(({ source_template }, index) => {
      const { subject, body } = parseEmailSourceTemplate(source_template);
      // A subject alone or a body alone is enough to pass.
      const isBlank = !subject.trim() && templateSourceBodyIsBlank(body);
      // The path counts from 0 and the message from 1: a blank second mail is reported under
      // `email.email_designer.steps.1.source_template` as number 2.
      return (
        isBlank && [`${EMAIL_STEP_FIELD_PREFIX}${index}.source_template`, `请填写第 ${index + 1} 封邮件模板`]
      );
    });
  if (v2Minimal) return [];
  // Only the first mail needs points, and points made of spaces do not count. An empty sequence
  // fails too, since `steps[0]` is then undefined.
  return [
    !steps[0]?.content_points.some((point) => point.trim()) && [
      `${EMAIL_STEP_FIELD_PREFIX}0.content_points`,
      '请填写首封开发信的内容要点',
    ],
    !email.signature.trim() && ['email.signature', '请填写邮件签名'],
  ];
}

function checkCapacity(slots: OutreachPromptSlots, options: OutreachFormValidationOptions): Finding {
  const field = 'schedule.pool_capacity';
  // Merging keeps an explicit null, so null means an emptied field here; a missing value has
  // already become the default of 50.
  if (slots.schedule.pool_capacity === null) return [field, '请填写最大同时触达数'];
  const { poolCapacityLimit: limit, poolTierLabel: tier } = options;
  // With a limit of 50 and an original value of 80, capacities of 50 and 80 pass but 60 fails. A
  // limit that is missing, 0 or negative switches the test off.
  const capacity = resolveOutreachPoolCapacity(slots);
  // A value saved under a higher membership stays valid.
  if (!limit || limit < 0 || capacity <= limit || capacity === options.poolCapacityOriginal) return null;
  return [field, `最大同时触达数不能超过当前会员等级${tier ? `（${tier}）` : ''}上限 ${limit} 家`];
}

/** Validates a form. Accounts and the membership's limit are checked only if `options` contains them. */
export function validateOutreachForm(
  { name, prompt_slots }: Pick<OutreachForm, 'name' | 'prompt_slots'>,
  options: OutreachFormValidationOptions = {},
): OutreachFormValidation {
  const slots = mergeOutreachPromptSlots(prompt_slots);
  const { prospect, schedule } = slots;
  // Only positive integers count as a selection, so `[0]` is reported like an empty list.
  const hasGroup = prospect.sea_group_ids.some((id) => Number.isInteger(id) && id > 0);
  const findings: Finding[] = [
    !name.trim() && ['name', '请填写助手名称'],
    ...checkAccounts(schedule, options),
    !hasGroup && !options.v2Minimal && ['prospect.sea_group_ids', '请选择公海分组'],
    prospect.targeting.mode === 'profile' &&
      !prospect.target_profile_description.trim() && [
        'prospect.target_profile_description',
        '请填写触达目标画像',
      ],
    ...checkMails(slots, options.v2Minimal),
    checkCapacity(slots, options),
    !schedule.workdays.length && ['schedule.workdays', '请至少选择一个工作日'],
    !parseOutreachWorkHours(schedule.work_hours) && ['schedule.work_hours', '请填写有效的工作时间'],
  ];
  // `Object.fromEntries` throws on a falsy entry, hence the filter. For a repeated path the last
  // message would win, so a new check should not reuse a path that another one reports.
  const fieldErrors = Object.fromEntries(findings.filter((finding) => !!finding));
  return {
    valid: !Object.keys(fieldErrors).length,
    fieldErrors,
    warnings: { seaGroupEmpty: hasGroup && options.selectedSeaGroupTotal === 0 },
  };
}
