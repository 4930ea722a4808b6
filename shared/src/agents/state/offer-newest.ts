import { showGlobalToast } from '@/design/theme';
import { isSame, rebase } from '@/platform/rebase';

/**
 * Where the user and somebody else have changed the same field, a form shows the user's value. A notice offers the other one.
 * Returns whether there is such a field.
 *
 * @param mine the form with the user's values there
 * @param newest the form with the others
 */
export function offerNewest<Values extends object>(
  mine: Values,
  newest: Values,
  update: (change: <Form extends Values>(current: Form) => Form) => void,
): boolean {
  if (isSame(mine, newest)) return false;
  showGlobalToast('有内容刚在别处改过，这里还是你的修改，请看过后再保存', 'warning', undefined, {
    label: '换成最新的',
    onPress: () => update((current) => rebase<typeof current>(mine as never, newest as never, current)),
  });
  return true;
}
