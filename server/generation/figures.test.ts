// @vitest-environment node
import { createCanvas, loadImage, type SKRSContext2D } from '@napi-rs/canvas';
import { Document, ImageRun, Packer, Paragraph, TextRun } from 'docx';
import PDFDocument from 'pdfkit';
import { expect, test, vi } from 'vitest';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { typeOf } from '../making/pictures/drawn-text';
import { testServer } from '../test';
import type { Task } from './records';

const { signIn, store, files, banks, contents } = await testServer({ stepSeconds: 0 });

const FONT = 'node_modules/@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf';
/** What is drawn stands between the lines by its colour. */
const PAPER = [
  ['图形小测', '1. 下图是什么形状？', 'red', 'A. 圆形', 'B. 方形'],
  ['2. 一周有几天？', 'A. 五天', 'B. 七天', '3. 如图，它有几个角？', 'A. 四个', 'B. 没有', 'blue'],
  ['4. 如图书馆、超市这样的地方叫什么？', 'A. 公共场所', 'B. 私人住宅'],
  ['答案：1. A 2. B 3. B 4. A'],
].flat();
const isDrawn = (line: string) => /^[a-z]+$/.test(line);
const [WIDTH, HEIGHT, STEP] = [200, 120, 44];

function ring(context: SKRSContext2D, color: string, x = 0, y = 0) {
  context.strokeStyle = color;
  context.lineWidth = 8;
  context.strokeRect(x + 10, y + 10, WIDTH - 20, HEIGHT - 20);
}

function docx() {
  const children = PAPER.map((line) => {
    if (!isDrawn(line)) return new Paragraph({ children: [new TextRun(line)] });
    const canvas = createCanvas(WIDTH, HEIGHT);
    ring(canvas.getContext('2d'), line);
    const data = canvas.toBuffer('image/png');
    const transformation = { width: WIDTH, height: HEIGHT };
    return new Paragraph({ children: [new ImageRun({ type: 'png', data, transformation })] });
  });
  return Packer.toBuffer(new Document({ sections: [{ children }] }));
}

async function pdf() {
  const paper = new PDFDocument({ size: 'A4', font: FONT });
  for (const line of PAPER) {
    if (!isDrawn(line)) paper.text(line);
    else {
      paper.rect(paper.x, paper.y + 8, WIDTH / 2, HEIGHT / 2).stroke(line);
      paper.y += HEIGHT / 2 + 16;
    }
  }
  paper.end();
  return Buffer.concat(await paper.toArray());
}

async function photo() {
  const canvas = createCanvas(900, 1100);
  const context = canvas.getContext('2d');
  context.fillStyle = '#eee';
  context.fillRect(0, 0, 900, 1100);
  context.rotate(0.02);
  context.font = typeOf('plain', 26);
  let y = 80;
  for (const line of PAPER) {
    context.fillStyle = '#222';
    if (isDrawn(line)) ring(context, line, 80, y - 20);
    else context.fillText(line, 80, y);
    y += isDrawn(line) ? HEIGHT + 20 : STEP;
  }
  return canvas.encode('jpeg', 85);
}

/** Of what is drawn in a picture. */
async function colorOf(address = '') {
  const picture = await loadImage(Buffer.from(await (await fetch(address)).arrayBuffer()));
  const context = createCanvas(picture.width, picture.height).getContext('2d');
  context.drawImage(picture, 0, 0);
  const { data } = context.getImageData(0, 0, picture.width, picture.height);
  let more = 0;
  for (let at = 0; at < data.length; at += 4) more += (data[at] ?? 0) - (data[at + 2] ?? 0);
  return more > 0 ? 'red' : 'blue';
}

async function quizOf(name: string, bytes: Uint8Array) {
  const { ask, user } = await signIn();
  const form = new FormData();
  form.append('file', new Blob([new Uint8Array(bytes)]), name);
  const source_content_id = (await ask<{ id: number }>('POST /study/contents/upload', form)).body.id;
  const begun = await ask<{ task_id: string }>('POST /study/generate/quiz/async', { source_content_id });
  const task = await vi.waitFor(async () => {
    const { body } = await ask<Task>(`GET /study/generate/tasks/${begun.body.task_id}`);
    expect(['completed', 'failed']).toContain(body.status);
    return body;
  }, 50_000);
  const bank = store.banks.first({ content_id: task.content_id ?? 0 });
  const { items = [] } = (await ask<{ items?: QuestionBankItem[] }>(`GET /question-banks/${bank?.id}/items`))
    .body;
  return { user, task, bank, items };
}

test.each([
  ['卷子.docx', docx],
  ['卷子.pdf', pdf],
  ['卷子.jpg', photo],
])('the questions of %s keep their pictures', async (name, made) => {
  const { items, task } = await quizOf(name, await made());
  expect(task.error ?? task.remark).toBe('');
  const shown = items.map(async ({ question }) => {
    const addresses = Array.from(question.matchAll(/<img src="(.+?)">/g), ([, address]) => address);
    return Promise.all(addresses.map(colorOf));
  });
  expect(await Promise.all(shown)).toEqual([['red'], [], ['blue'], []]);
});

test('a question without its picture is left out, and the others keep theirs as long as somebody has them', async () => {
  const data = createCanvas(WIDTH, HEIGHT).toDataURL('image/png');
  const asked = ['地图', '曲线', '仪器'].map((what, place) => `${place + 1}. 下图是什么？（${what}）`);
  const options = 'A. 甲\nB. 乙\n答案：A';
  const paper = `${asked[0]}\n\n![](${data})\n\n${options}\n${asked[1]}\n\n![](https://a.cn/b.png)\n\n${options}\n3. 一周有几天？\nA. 五\nB. 七\n答案：B`;
  const { items, task, bank, user } = await quizOf('周测.md', Buffer.from(paper));
  expect(items.map(({ question }) => question.slice(0, 4))).toEqual(['下图是什', '一周有几']);
  expect(task.remark).toBe('1 道题要看图，图没有取到，没有放进来：“下图是什么？（曲线）”');

  const [file = ''] = store.bankPictures.where({ bank_id: bank?.id }).map(({ file }) => file);
  const owner = store.users.get(user.id);
  if (!bank || !owner) throw new Error('no bank');
  const copy = banks.give(bank, owner);
  contents.remove(store.contents.where({ id: bank.content_id ?? 0 }));
  expect([store.banks.get(bank.id), files.has(file)]).toEqual([undefined, true]);
  banks.remove(copy);
  expect(files.has(file)).toBe(false);
});
