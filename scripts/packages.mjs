import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

const packagesOf = (lockFile) => {
  try {
    return JSON.parse(readFileSync(lockFile, 'utf8')).packages
  } catch {
    return {}
  }
}

/**
 * Installs the packages unless all packages of the lock file are installed. Those for other systems are marked
 * optional.
 */
export function installPackages() {
  const installed = packagesOf('node_modules/.package-lock.json')
  const complete = Object.entries(packagesOf('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
  if (complete) return
  console.log('Installing packages …')
  const { status } = spawnSync('npm ci --no-audit --no-fund --loglevel error', {
    shell: true,
    stdio: 'inherit',
  })
  if (status !== 0) process.exit(status ?? 1)
}
