import { styleText } from 'node:util';

/** A message that reaches a person outside the site: an e-mail, or a code in their authenticator app. */
export type Message = { to: string; about: string; content: string };

export function messages(print: (line: string) => void) {
  const all: Message[] = [];
  return {
    all,
    send(to: string, about: string, content: string) {
      all.push({ to, about, content });
      print(`${styleText('cyan', `✉ ${to}`)}  ${about}: ${styleText('bold', content)}`);
    },
  };
}

export type Messages = ReturnType<typeof messages>;
