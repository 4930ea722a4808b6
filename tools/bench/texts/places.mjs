// @ts-check
import { serveAnswer } from './serve-answer.mjs';

/**
 * Places of the client that show texts from outside.
 * @typedef {import('playwright-core').Page} Page
 * @typedef {{ text: string, html: string }} Text
 * @typedef {any} Body parsed response, changed in place
 * @typedef {object} Place
 * @property {string} route
 * @property {RegExp} [path] the response that contains the text
 * @property {(body: Body, text: Text) => unknown} [write] puts the text into this response
 * @property {(page: Page, text: Text) => Promise<unknown>} [open] what the user does until the text appears
 */

const press = (/** @type {string | RegExp} */ name) => (/** @type {Page} */ page) =>
  page.getByRole('button', { name }).first().click();
const openMail = (/** @type {Page} */ page) =>
  page
    .getByRole('main')
    .getByText(/^\d+分钟前/)
    .first()
    .click();

/** Pastes like the user, without the time that the browser needs to fill its clipboard. @param {import('playwright-core').Locator} field @param {Text} text */
const paste = (field, text) =>
  field.evaluate((element, copied) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', copied.text);
    clipboardData.setData('text/html', copied.html);
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }, text);

/** Pastes with the keys right after the first screen, when deferred features are not there yet. @param {(page: Page) => import('playwright-core').Locator} find */
const pasteWithKeys =
  (find) =>
  async (/** @type {Page} */ page, /** @type {Text} */ { text }) => {
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await find(page).focus();
    await page.keyboard.press('Control+V');
  };

/** @type {Record<string, Place>} */
export const PLACES = {
  'a mail': {
    route: '/email',
    path: /\/email\/messages\b/,
    write: ({ data }, { text }) =>
      Object.assign(Array.isArray(data) ? data[0] : data, {
        subject: text,
        from: `"${text}" <a@acme.example>`,
        body_html: '',
        body_text: text,
      }),
    open: openMail,
  },
  'an HTML mail': {
    route: '/email',
    path: /\/email\/messages\/\d+/,
    write: ({ data }, { html }) => (data.body_html = html),
    open: openMail,
  },
  'a question': {
    route: '/chat/101',
    path: /\/chats\/101(\/messages|$)/,
    write: ({ data }, { text }) => {
      if (Array.isArray(data)) data[0].message = text;
      else data.name = text;
    },
  },
  'an answer and its steps': {
    route: '/chat/101',
    path: /\/chats\/101\/messages/,
    write: ({ data }, { text }) =>
      Object.assign(data[1], { message: text, status: `Search\n${text}\n---\n+++` }),
  },
  'an answer while it is written': {
    route: '/chat/101',
    open: async (page, { text }) => {
      const url = await serveAnswer(text);
      await page.route(/\/chats\/101\/messages(\?|$)/, (route) =>
        route.request().method() === 'POST' ? route.continue({ url }) : route.fallback(),
      );
      await page.locator('textarea').first().fill('a');
      await page.keyboard.press('Enter');
    },
  },
  'the chat box': {
    route: '/chat',
    open: pasteWithKeys((page) => page.locator('textarea').first()),
  },
  'the search field above the chats': {
    route: '/chat',
    open: pasteWithKeys((page) => page.getByPlaceholder('搜索对话...').first()),
  },
  'a company in the list': {
    route: '/customer',
    path: /\/prospect\/companies\?page=1/,
    write: ({ data }, { text }) =>
      Object.assign(data[0], { display_name: text, industry: text, location: text }),
  },
  'a company': {
    route: '/customer',
    path: /\/prospect\/companies\/\d+/,
    write: ({ data }, { text }) =>
      Object.assign(data, { display_name: text, description: text, industry: text }),
    open: press(/^查看完整资料/),
  },
  'an imported company': {
    route: '/customer',
    open: async (page, { text }) => {
      const name = text.replaceAll('"', '').replaceAll('\n', ' ');
      const choosing = page.waitForEvent('filechooser');
      await press('导入潜客')(page);
      await press('选择文件')(page);
      const buffer = Buffer.from(`公司名称,国家\n"${name}",意大利\nAcme,德国`);
      await (await choosing).setFiles({ name: 'a.csv', mimeType: '', buffer });
      await press('开始解析')(page);
      await page.getByText('Acme').first().waitFor();
    },
  },
  'a knowledge page': {
    route: `/knowledge-base/wiki?path=${encodeURIComponent('/wiki/常见问题.md')}`,
    path: /\/kb\/(read|overview)/,
    write: ({ data }, { text }) => {
      data.content = text;
      for (const entry of data.nav?.slice(0, 3) ?? [])
        Object.assign(entry, { title: text, displayName: text });
    },
  },
  'a report': {
    route: '/bgcheck',
    path: /\/reports\/content/,
    write: ({ data }, { text }) => (data.content = text),
    open: press(/^查看报告/),
  },
  'the mail editor': {
    route: '/outreach?agentId=21',
    open: async (page, text) => {
      await press(/发送邮件 展开详情/)(page);
      await paste(page.getByRole('textbox', { name: '邮件正文' }), text);
    },
  },
  'a message of the service': {
    route: '/inbox',
    path: /\/inbox\/messages\?/,
    write: ({ data }, { text }) => Object.assign(data.items[0] ?? {}, { title: text, body: text }),
  },
};
