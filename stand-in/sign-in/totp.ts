import { createHmac, randomBytes } from 'node:crypto';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const STEP = 30_000;

/** A new base32 key for an authenticator app. */
export const newSecret = () => Array.from(randomBytes(32), (byte) => ALPHABET[byte % 32]).join('');

function bytesOf(secret: string) {
  let bits = '';
  for (const letter of secret) bits += ALPHABET.indexOf(letter).toString(2).padStart(5, '0');
  return Buffer.from(
    Array.from({ length: Math.floor(bits.length / 8) }, (_, i) => parseInt(bits.slice(i * 8, i * 8 + 8), 2)),
  );
}

/** The code that an authenticator app shows for `secret` at the time `at`. */
export function appCode(secret: string, at = Date.now(), digits = 6): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(at / STEP)));
  const hash = createHmac('sha1', bytesOf(secret)).update(counter).digest();
  const offset = (hash.at(-1) ?? 0) & 15;
  return String((hash.readUInt32BE(offset) & 0x7fffffff) % 10 ** digits).padStart(digits, '0');
}

/** Checks a code. The previous and the next code pass too, because clocks differ and typing takes time. */
export const isAppCode = (secret: string, code: string, at = Date.now()) =>
  [-STEP, 0, STEP].some((shift) => appCode(secret, at + shift) === code);
