// node tools/site-pictures.ts, after npm run first-load: takes the landing page's screenshots from the running product
// with the demo business, and writes them into public/plovrin.
import { writeFile } from 'node:fs/promises';
import { chromium } from '@playwright/test';
import { PASSWORD } from '../stand-in/stand-in.ts';
import { findBrowser } from './browser.mjs';
import { preview } from './preview.ts';
import { smallPng } from './small-png.ts';

type Frame = { width: number; height: number; scale: number; left?: number; top?: number; margin?: number };
/** 2048 by 1364 pixels. From a narrower window the filters would take two lines; from a wider one, the text would be too small. */
const HERO: Frame = { width: 1168, height: 778, scale: 2048 / 1168 };
/** A screen without the sidebar and the header. */
const CARD: Frame = { width: 824, height: 618, scale: 1, left: 188, top: 60, margin: 12 };

/** The assistant floats over the list, and arrives late. */
const WITHOUT_ASSISTANT = '[data-covers-screen] { display: none }';

const SHOTS: { file: string; frame: Frame; path: string; tab?: string }[] = [
  { file: 'plovrin-hero-v4.png', frame: HERO, path: '/app/money' },
  { file: 'plovrin-hero-v4.jpg', frame: { ...HERO, scale: 2 / 3 }, path: '/app/money' },
  { file: 'plovrin-cap-documents.jpg', frame: CARD, path: '/app/documents', tab: 'E-signature history' },
  { file: 'plovrin-cap-invoices.jpg', frame: CARD, path: '/app/money' },
  { file: 'plovrin-cap-bills.jpg', frame: CARD, path: '/app/money?section=payables' },
];

const baseURL = await preview('build/test/web');
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-lcd-text'] });

async function take({ file, frame, path, tab }: (typeof SHOTS)[number]) {
  const { width, height, scale, left = 0, top = 0, margin = 0 } = frame;
  const viewport = { width: left + width + margin, height: top + height + margin };
  const page = await browser.newPage({ baseURL, viewport, deviceScaleFactor: scale, reducedMotion: 'reduce' });
  await page.goto(path);
  await page.getByLabel('Email').fill('ana@x.co');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.getByRole('button', { name: 'Not now' }).click();
  if (tab) await page.getByText(tab).click();
  await page.getByRole('row').nth(2).waitFor();
  // The oldest invoices come first, because the newest are drafts without a number.
  if (path === '/app/money') await page.getByRole('columnheader').getByRole('button', { name: /^Due/ }).click();
  await page.mouse.move(0, 0);
  const options = {
    clip: { x: left, y: top, width, height },
    style: WITHOUT_ASSISTANT,
    animations: 'disabled',
  } as const;
  const picture = file.endsWith('.jpg')
    ? await page.screenshot({ ...options, type: 'jpeg', quality: 75 })
    : await smallPng(page, options);
  await writeFile(`public/plovrin/${file}`, picture);
}

await Promise.all(SHOTS.map(take));
await browser.close();
process.exit();
