/*
 * Mounts Streamdown with its CJK and math plugins in the same harness; it counts as animating
 * until the whole text has arrived.
 */
import { cjk } from '@streamdown/cjk';
import { createMathPlugin } from '@streamdown/math';
import 'katex/dist/katex.min.css';
import { Streamdown } from 'streamdown';
import { mount } from './harness';

const plugins = { cjk, math: createMathPlugin({ singleDollarTextMath: true }) };

mount(({ text, done }) => (
  <Streamdown mode="streaming" isAnimating={!done} plugins={plugins}>
    {text}
  </Streamdown>
));
