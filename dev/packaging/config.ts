import type { Configuration } from 'electron-builder'
import { FETCHED, SYSTEM_PACKAGES, type Target } from './natives'
import { CERTIFICATE_NAME, type Environment } from './settings'

/** Of the installed packages: what no app needs, and what only the other system's does. */
const UNUSED = [
  '**/*.{map,d.ts,md}',
  '{oxc-parser,@oxc-parser,node-gyp}/**',
  '@nut-tree-fork/{libnut-linux,node-mac-permissions}/**',
  '{@img/sharp-*,@koromix}/**',
  'uiohook-napi/{libuiohook,src}/**',
  // Programs that the automation library would start for its clipboard, and that virus scanners mistake for others.
  'clipboardy/fallbacks/**',
]
const UNUSED_ON = {
  mac: ['@nut-tree-fork/libnut-win32/**', '{koffi,get-windows/lib/binding}/**', 'uiohook-napi/prebuilds/{win32,linux}-*/**'],
  win: [
    '@nut-tree-fork/libnut-darwin/**',
    '{get-windows,koffi/{doc,lib,vendor}}/**',
    'uiohook-napi/prebuilds/{darwin-*,linux-*,win32-arm64}/**',
  ],
}

/** How electron-builder makes the installers from the build in `out`. */
export function packaging(target: Target, env: Environment, out: string): Configuration {
  const feed = env.TOVRANE_BUILD_UPDATE_URL
  return {
    appId: 'app.tovrane.desktop',
    productName: 'Tovrane',
    directories: { buildResources: 'build', output: 'out/package' },
    // Here alone: a system's own list that only leaves things out would first take in the whole folder.
    files: [
      'package.json',
      ...[...UNUSED, ...UNUSED_ON[target]].map((pattern) => `!node_modules/${pattern}`),
      { from: out, to: 'out', filter: ['{main,bridge,renderer}/**', '!**/*.map'] },
      ...SYSTEM_PACKAGES[target].map((name) => ({ from: `${FETCHED}/${name}`, to: `node_modules/${name}` })),
    ],
    extraResources: [{ from: 'build/tray', to: 'tray' }],
    asar: true,
    // The system loads these by their path, which must be outside the archive.
    asarUnpack: ['**/*.{node,dll,dylib}', 'node_modules/get-windows/main'],
    // They come built, for any version of Electron.
    npmRebuild: false,
    electronFuses: {
      runAsNode: false,
      enableCookieEncryption: true,
      enableNodeOptionsEnvironmentVariable: false,
      enableNodeCliInspectArguments: false,
      enableEmbeddedAsarIntegrityValidation: true,
      onlyLoadAppFromAsar: true,
      grantFileProtocolExtraPrivileges: false,
    },
    publish: feed ? { provider: 'generic', url: feed } : null,
    mac: {
      // The updater takes the zip, a person the disk image.
      target: ['dmg', 'zip'].map((target) => ({ target, arch: ['universal'] })),
      icon: 'build/icon-mac.png',
      category: 'public.app-category.productivity',
      mergeASARs: true,
      // One for each kind of processor, both in every app.
      x64ArchFiles: '**/{uiohook-napi/prebuilds,@img}/**',
      hardenedRuntime: true,
      entitlements: 'build/entitlements.plist',
      entitlementsInherit: 'build/entitlements.plist',
      // What macOS says when it asks for a permission; the other languages lie beside it.
      extraResources: ['ru', 'en', 'uz'].map((lang) => ({ from: `build/${lang}.lproj`, to: `${lang}.lproj` })),
      extendInfo: {
        CFBundleDevelopmentRegion: 'ru',
        NSMicrophoneUsageDescription: 'Tovrane слышит тебя, пока ты держишь клавиши, пока включена кнопка микрофона и во время его проверки.',
        NSScreenCaptureUsageDescription: 'Tovrane смотрит на экран, чтобы отвечать на вопросы, вести тебя по шагам и выполнять задачи.',
        NSAccessibilityUsageDescription: 'Tovrane узнаёт свои клавиши и нажимает на экране то, о чём ты попросишь.',
      },
    },
    win: {
      target: [{ target: 'nsis', arch: ['x64'] }],
      icon: 'build/icon-win.png',
      // Windows 11 may refuse to load an unsigned part, also in a signed app: no talk keys, no clicks, no pictures.
      signExts: ['.node', '.dll'],
      ...(env[CERTIFICATE_NAME] && { signtoolOptions: { certificateSubjectName: env[CERTIFICATE_NAME] } }),
    },
  }
}
