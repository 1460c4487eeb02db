import type { ContentBlock } from './blog-post';

export type Question = { question: string; answer: string };

const endsQuestions = (block: ContentBlock) =>
  block.type === 'links' || (block.type === 'heading' && block.level === 2);

/** Takes the questions with their answers out of a post's blocks. Whatever else stands among them stays in the body. */
export function splitQuestions(blocks: ContentBlock[]): { body: ContentBlock[]; questions: Question[] } {
  const start = blocks.findIndex(
    (block) => block.type === 'heading' && block.level === 2 && block.text === 'Frequently asked questions',
  );
  if (start < 0) return { body: blocks, questions: [] };
  const body = blocks.slice(0, start);
  const questions: Question[] = [];
  let at = start + 1;
  for (let block = blocks[at]; block && !endsQuestions(block); block = blocks[++at]) {
    const next = blocks[at + 1];
    if (block.type !== 'heading') body.push(block);
    else if (next?.type !== 'paragraph') body.push({ type: 'paragraph', text: block.text });
    else {
      questions.push({ question: block.text, answer: next.text });
      at++;
    }
  }
  return { body: [...body, ...blocks.slice(at)], questions };
}
