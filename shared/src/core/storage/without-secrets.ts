import { isRecord } from '@/platform/is-record';

/** Never stored on the device: a webhook address is enough to write to the user's group. */
const isSecret = (field: string): boolean => /_(webhook_url|secret)$/.test(field);

/** Whether this is the switch of a channel whose address is removed: "notify_wecom_enabled" of "notify_wecom_webhook_url". */
const isSwitchOfSecret = (value: object, field: string): boolean =>
  field.endsWith('_enabled') &&
  !!(value as Record<string, unknown>)[field.replace(/enabled$/, 'webhook_url')];

/** Removes secrets at any depth, and turns off channels that lose their address. */
export const withoutSecrets = <Value extends object>(value: Value): Value =>
  Object.fromEntries(
    Object.entries(value)
      .filter(([name]) => !isSecret(name))
      .map(([name, inner]: [string, unknown]) => {
        if (Array.isArray(inner))
          return [name, inner.map((item: unknown) => (isRecord(item) ? withoutSecrets(item) : item))];
        if (isRecord(inner)) return [name, withoutSecrets(inner)];
        return [name, isSwitchOfSecret(value, name) ? false : inner];
      }),
  ) as Value;
