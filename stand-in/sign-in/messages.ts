import { styleText } from 'node:util';

/** What reaches a person outside the site: by e-mail, or in the authenticator app on their phone. */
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
