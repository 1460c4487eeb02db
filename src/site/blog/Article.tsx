/*
 * Shows a blog post with its questions taken out of the running text. `splitQuestions` divides the
 * blocks: the body goes through `Blocks` into the main column of `PostLayout`, and the questions
 * go into its sidebar. They open and close as native `details` elements, so no state is kept here.
 */
import { ChevronDownIcon } from '../../kit/icons';
import { Blocks } from './Blocks';
import type { BlogPost } from './blog-post';
import { PostLayout } from './PostLayout';
import { type Question, splitQuestions } from './questions';

export function Article({ post }: { post: BlogPost }) {
  const { body, questions } = splitQuestions(post.blocks);
  return (
    <PostLayout post={post} aside={questions.length > 0 && <Questions questions={questions} />}>
      <Blocks blocks={body} />
    </PostLayout>
  );
}

/**
 * The question's text is the key, so a post must not ask the same question twice.
 */
const Questions = ({ questions }: { questions: Question[] }) => (
  <section className="mt-8">
    <h2 className="caps pb-3 text-ink-3">Questions</h2>
    {questions.map(({ question, answer }) => (
      <details key={question} className="group border-line border-t text-base">
        <summary className="flex cursor-pointer list-none justify-between gap-3 rounded-sm py-3 font-medium text-ink [&::-webkit-details-marker]:hidden">
          {question}
          <ChevronDownIcon size={14} className="mt-1 shrink-0 text-ink-3 group-open:rotate-180" />
        </summary>
        <p className="pb-4 text-ink-2">{answer}</p>
      </details>
    ))}
  </section>
);
