// The site's build with one more line in the file that BENCH_CHANGED_FILE names. The source on disk stays as it is.
import { mergeConfig, type Plugin } from 'vite';
import config from '../../vite.config.ts';

const changeLine: Plugin = {
  name: 'change-line',
  transform: (code, id) =>
    id.endsWith(`/${process.env.BENCH_CHANGED_FILE}`) ? `${code}\nglobalThis.lineChangedByBench = true;` : null,
};

export default mergeConfig(config, { plugins: [changeLine] });
