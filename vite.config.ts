import { reactRouter } from '@react-router/dev/vite';
import tailwindcss from '@tailwindcss/vite';
import { defineConfig } from 'vitest/config';
import { standIn } from './stand-in/vite-plugin.ts';
import { buildSettings } from './tools/build-settings.ts';
import { childSelectors } from './tools/child-selectors.ts';
import { firstLoadChunks } from './tools/first-load/chunks.ts';
import { recordGraph } from './tools/first-load/graph.ts';
import { copyIconsPerImporter } from './tools/icon-copies.ts';
import { completeLicenses, LICENSES } from './tools/licenses.ts';
import { cachedReactCompiler } from './tools/react-compiler.ts';

export default defineConfig({
  envPrefix: 'PLOVRIN_',
  // A small font file would otherwise be written into the style sheet, which every page waits for.
  build: { assetsInlineLimit: (file) => (file.endsWith('.woff2') ? false : undefined) },
  css: { postcss: { plugins: [childSelectors] } },
  environments: {
    client: {
      build: {
        // Without the import map each chunk holds the hashed names of its imports, and one changed line renews nearly all.
        chunkImportMap: true,
        license: { fileName: LICENSES },
        rolldownOptions: {
          output: {
            codeSplitting: { groups: firstLoadChunks() },
          },
        },
      },
    },
  },
  // Lazily imported libraries are listed here, because discovering them late makes the dev server reload the page.
  optimizeDeps: {
    include: [
      'ably/modular',
      'ably/push',
      'dompurify',
      'fflate',
      'mammoth',
      '@tiptap/core',
      '@tiptap/extension-image',
      '@tiptap/starter-kit',
      '@capacitor/push-notifications',
      '@capacitor/device',
      'capacitor-native-settings',
    ],
  },
  // A build beside the dev server must not reload its pages.
  server: { watch: { ignored: ['**/build/**', '**/test-results/**'] } },
  plugins: process.env.VITEST
    ? [buildSettings()]
    : [
        buildSettings(),
        tailwindcss(),
        copyIconsPerImporter(),
        reactRouter(),
        cachedReactCompiler(),
        standIn(),
        recordGraph(),
        completeLicenses(),
      ],
  test: {
    testTimeout: 60_000,
    hookTimeout: 60_000,
    projects: [
      {
        extends: true,
        test: { name: 'unit', include: ['{src,hosting,stand-in,tools}/**/*.test.ts'], setupFiles: 'tests/patience.ts' },
      },
      {
        extends: true,
        test: {
          name: 'screens',
          include: ['src/**/*.test.tsx'],
          environment: 'happy-dom',
          // Frames open, but stay empty: the tests have no other pages.
          environmentOptions: {
            happyDOM: {
              settings: { enableIframePageLoading: true, navigation: { disableChildFrameNavigation: true } },
            },
          },
          pool: 'vmThreads',
          setupFiles: 'tests/setup.ts',
        },
      },
    ],
  },
});
