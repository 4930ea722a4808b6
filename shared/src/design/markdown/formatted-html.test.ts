import { expect, test } from 'vitest';
import { formattedHtml } from './formatted-html';

test('a copied answer brings its form along, formulas as text, and nothing that could run', () => {
  const html = formattedHtml(
    '## 结论\n\n**可以合作** $a*b$<img src=x onerror=alert(1)>\n\n| 国家 |\n|---|\n| 德国 |\n\n[官网](javascript:alert(1))\n\nBest regards,\nLi Wei',
  );
  expect(html).toContain('<h2>结论</h2>');
  expect(html).toContain('<strong>可以合作</strong> $a*b$');
  expect(html).toContain('<table border="1"');
  expect(html).toContain('Best regards,<br>Li Wei');
  expect(html).not.toMatch(/onerror|javascript:/);
});
