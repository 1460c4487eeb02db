import { wait, withinTime } from '../../lib/wait';

type Recaptcha = {
  ready: (then: () => void) => void;
  execute: (siteKey: string, options: { action: string }) => PromiseLike<string>;
};

const RECAPTCHA_SCRIPT_ID = 'google-recaptcha-v3';
/** The limit of each step. After a lost connection, a step may never end by itself. */
const PATIENCE_MS = 10_000;

const present = () => (window as { grecaptcha?: Recaptcha }).grecaptcha;

function addScript(siteKey: string) {
  const src = `${import.meta.env.PLOVRIN_RECAPTCHA_SCRIPT_URL}?render=${encodeURIComponent(siteKey)}`;
  const script = Object.assign(document.createElement('script'), { id: RECAPTCHA_SCRIPT_ID, async: true, src });
  return new Promise((loaded, failed) => {
    script.onload = loaded;
    script.onerror = () => {
      // Without the element, the next attempt loads the script anew.
      script.remove();
      failed(new Error('Could not load reCAPTCHA'));
    };
    document.head.append(script);
  });
}

/** The loader defines its object before the main script has come, so the limit also covers the wait for `ready`. */
async function waitForRecaptcha() {
  const start = Date.now();
  let isAsked = false;
  let isReady = false;
  while (Date.now() - start <= PATIENCE_MS) {
    const recaptcha = present();
    if (recaptcha && !isAsked) {
      isAsked = true;
      recaptcha.ready(() => {
        isReady = true;
      });
    }
    if (recaptcha && isReady) return recaptcha;
    await wait(50);
  }
  throw new Error('reCAPTCHA failed to initialize');
}

/** A token of the robot check, or nothing when the build has no site key. */
export async function getRecaptchaToken() {
  const siteKey = import.meta.env.PLOVRIN_RECAPTCHA_SITE_KEY?.trim();
  if (!siteKey) return undefined;
  if (!present() && !document.getElementById(RECAPTCHA_SCRIPT_ID)) {
    await withinTime(PATIENCE_MS, addScript(siteKey), undefined);
  }
  const recaptcha = await waitForRecaptcha();
  const answer = Promise.resolve(recaptcha.execute(siteKey, { action: 'early_access' }));
  const token = await withinTime(PATIENCE_MS, answer, '');
  if (!token) throw new Error('reCAPTCHA did not return a token');
  return token;
}
