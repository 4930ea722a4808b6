/*
 * Plays weighted user steps on the import dialog and checks that a commit names only ticked
 * companies of the wanted file, and that no more points are spent than companies were imported.
 * `find` turns a step's name into an action, or into a falsy value while the screen does not offer
 * it. The actions note the expectation in `wanted` and `confirmed`; the `fetch` that `start`
 * installs compares commits with these notes before it passes them on. What does not fit is
 * gathered in `found` and comes out through `problems`. This state belongs to the module, so
 * `start` has to reset it for each run.
 */
import { fireEvent, render } from '@testing-library/react';
import { ClientStores } from '@/testing/client-stores';
import { anotherUser } from '@/testing/simulation/another-user';
import { failRequests } from '@/testing/simulation/failing-requests';
import { pressInFront } from '@/testing/simulation/screen';
import { pass, simulate, type Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import { simulateClient } from '@/testing/simulation/windows';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../service/account/seed';
import { realClock } from '../../../service/core/clock';
import { balanceOf } from '../../../service/credit/ledger';
import { importJobs } from '../../../service/prospects/import/jobs';
import { testService } from '../../../service/testing';
import { ProspectImportModal } from './import/ProspectImportModal';

const service = testService({ as: 'complete', clock: realClock() });
const { user_id: USER } = ACCOUNTS.complete;
const UPLOADS = ['old.csv', 'older.csv'];
const NEW_FILE = 'new.csv';

const visitor = anotherUser({
  signIn: (name) => service.signIn(name),
  words: () => [...UPLOADS, NEW_FILE, 'Alpha GmbH'],
});
let page: { unmount: () => void };
let device: ReturnType<typeof simulateClient>;
let changes: ReturnType<typeof failRequests>;
let reads: ReturnType<typeof failRequests>;
let failingFetch: typeof fetch;
/** The file whose companies the user wants to import. */
let wanted: string;
/** The companies that were ticked when an import was confirmed. */
let confirmed: Set<string>;
let found: string[];
let imports: number;
let pointsBefore: number;

const open = () =>
  void (page = render(
    <>
      <visitor.Watch />
      <ProspectImportModal onClose={reopen} onImported={() => {}} />
    </>,
    { wrapper: ClientStores },
  ));
/**
 * Serves as the dialog's `onClose`, so closing leads straight to a new mount and later steps find
 * the dialog open again, without the component state of the old one.
 */
const reopen = () => {
  page.unmount();
  open();
};
const boxes = () => [...document.querySelectorAll<HTMLInputElement>('li input[type=checkbox]')];
/**
 * A box is labelled with '选择 ' and the company's name. The rest of the label is what `checkImport`
 * compares with `display_name`.
 */
const tickedNames = () =>
  boxes().flatMap((box) => (box.checked ? [box.ariaLabel?.replace('选择 ', '') ?? ''] : []));

interface Commit {
  job_id: string;
  companies: { display_name: string }[];
}
function checkImport({ job_id, companies }: Commit): void {
  // The client's job ids carry a prefix: `imp-2` belongs to the job with id 2, whose file is
  // older.csv. An id without a job gives `undefined` as its file and is reported as another file.
  const job = service.world.get(importJobs).find(({ id }) => job_id === `imp-${id}`);
  // Only companies beyond the ticked ones are reported. A commit that leaves out a ticked company
  // passes here.
  const others = companies.filter(({ display_name }) => !confirmed.has(display_name));
  if (others.length) found.push(`not ticked: ${others.map(({ display_name }) => display_name).join(', ')}`);
  if (job?.files[0] !== wanted) found.push(`another file: ${job?.files[0]} instead of ${wanted}`);
  imports += 1;
}

/** Chooses a new file in the system's dialog. */
function chooseFile(): void {
  const text = ['公司名称,网站', 'Alpha GmbH,alpha.example', 'Beta SARL,beta.example'].join('\n');
  const { click } = HTMLInputElement.prototype;
  // A test has no system dialog, so for the length of this press a click on an input delivers the
  // file at once. `files` has to be defined on the input itself, because a script cannot assign an
  // array to it. The real `click` is put back right after the press.
  HTMLInputElement.prototype.click = function choose(this: HTMLInputElement) {
    Object.defineProperty(this, 'files', { value: [new File([text], NEW_FILE)] });
    this.dispatchEvent(new Event('change'));
  };
  (pressInFront('选择文件') as () => void)();
  HTMLInputElement.prototype.click = click;
}

function find(name: Name, failure: Failure): Action {
  const change = () => changes.failNext(failure);
  const want = (file: string) => () => {
    wanted = file;
    reads.failNext(failure);
  };
  // Looks for the state before the click: a ticked box to deselect, an unticked one for other
  // names. Disabled boxes are passed over.
  const box = boxes().find(
    ({ checked, disabled }) => !disabled && checked === (name === 'deselects a company'),
  );
  switch (name) {
    case 'opens an old upload':
      return pressInFront(`去导入 ${UPLOADS[0]}`, want(UPLOADS[0]!));
    case 'opens an older upload':
      return pressInFront(`去导入 ${UPLOADS[1]}`, want(UPLOADS[1]!));
    case 'chooses a file':
      return (
        !!pressInFront('选择文件') &&
        (() => {
          wanted = NEW_FILE;
          chooseFile();
        })
      );
    case 'uploads it':
      // Names the new file again, because an old upload may have been opened since it was chosen.
      return pressInFront('开始解析', () => {
        wanted = NEW_FILE;
        change();
      });
    case 'deselects a company':
    case 'selects a company':
      return !!box && (() => fireEvent.click(box));
    case 'imports': {
      // The button's label contains a number, as in '导入 4 条潜客', so it is found by pattern and then
      // pressed by its full text.
      const label = [...document.querySelectorAll('button')].find(({ textContent }) =>
        /^导入 \d+ 条潜客$/.test(textContent ?? ''),
      )?.textContent;
      // An import takes two steps: the first presses the button with the number, the second
      // confirms. The ticks are copied at the confirmation, as these are the ones the commit must
      // keep to.
      const confirm = pressInFront('确认导入', () => {
        confirmed = new Set(tickedNames());
        change();
      });
      return confirm || (!!label && pressInFront(label));
    }
    case 'starts over':
      return pressInFront('重新上传') || pressInFront('继续导入');
    case 'reloads the page':
      return () =>
        device.restart(async () => {
          reopen();
          await pass(1000);
        });
    case 'signs out and in':
      return () => visitor.signsOutAndIn();
    case 'another user takes the device':
      return () => visitor.uses();
    case 'closes':
      return pressInFront('退出导入') || pressInFront('关闭导入潜客弹窗');
  }
}

const WEIGHTS = {
  'opens an old upload': 4,
  'opens an older upload': 2,
  'chooses a file': 4,
  'uploads it': 4,
  'deselects a company': 3,
  'selects a company': 1,
  imports: 6,
  'starts over': 2,
  closes: 1,
  'another user takes the device': 1,
  'reloads the page': 1,
  'signs out and in': 1,
};
type Name = keyof typeof WEIGHTS;

simulate('an import pays once, and only for what was ticked in the chosen file', {
  runs: 6,
  finds: ['opens an old upload (slow) +300 · chooses a file +15000 · imports +2000 · imports +300'],
  weights: WEIGHTS,
  async start() {
    service.reset();
    service.signIn('complete');
    startRouter('/customer');
    const [pattern] = service.world.get(importJobs);
    // The first upload gets rows 0 to 3 of the pattern and the second rows 4 to 7, so a mix-up of
    // the files shows in the companies. The rows are copied, so that a mark such as `imported`
    // stays with one job.
    const jobs = UPLOADS.map((file, index) => ({
      ...pattern!,
      id: index + 1,
      files: [file],
      results: {},
      companies: pattern!.companies.slice(index * 4, index * 4 + 4).map((row) => ({ ...row })),
    }));
    service.world.set(importJobs, jobs);
    visitor.problems.length = 0;
    [wanted, imports, confirmed, found] = ['', 0, new Set(), []];
    pointsBefore = balanceOf(service.world, USER);
    changes = failRequests((method, url) => method !== 'GET' && url.includes('/import/'));
    reads = failRequests((method, url) => method === 'GET' && url.includes('/import/preview/'));
    // Taken after both `failRequests` calls, so that the check sits in front of them and sees a
    // commit even if it is then made to fail.
    failingFetch = globalThis.fetch;
    globalThis.fetch = (input, init) => {
      const url = input instanceof Request ? input.url : String(input);
      if (url.endsWith('/import/commit')) checkImport(JSON.parse(init?.body as string) as Commit);
      return failingFetch(input, init);
    };
    device = simulateClient();
    open();
    await pass(1000);
  },
  find(name, failure) {
    const action = find(name, failure);
    return action && (() => device.run(action));
  },
  problems() {
    const imported = service.world
      .get(importJobs)
      .flatMap(({ files, companies }) =>
        companies.filter((row) => row.imported).map((row) => `${files[0]} ${row.row_no}`),
      );
    // Counts one point for each imported company: 5 points for 4 rows are reported, 4 for 4 are
    // not. Spending less is no problem here.
    const spent = pointsBefore - balanceOf(service.world, USER);
    return [
      ...found,
      ...visitor.problems,
      ...(spent > imported.length ? [`paid twice: ${spent} for ${imported.length}`] : []),
    ];
  },
  reached: () => ({ imports }),
  stop() {
    page.unmount();
    device.stop();
    // Undoes `start` from the outside in: first the checking `fetch` goes, then the two sets of
    // failing requests.
    globalThis.fetch = failingFetch;
    reads.stop();
    changes.stop();
  },
});
