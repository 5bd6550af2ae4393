import { writeFileSync } from 'node:fs'
import { relative } from 'node:path'

/** A Vitest reporter for `test.mjs`. Writes how many tests of each file passed, and the failures, to FILE_RESULTS. */
export default class FileResults {
  onTestRunStart(specifications) {
    this.paths = specifications.map(({ moduleId }) => moduleId)
  }

  onTestRunEnd(modules, unhandledErrors) {
    const results = this.paths.map((path) => {
      const module = modules.find(({ moduleId }) => moduleId === path)
      const tests = module ? [...module.children.allTests()] : []
      const failures = tests
        .filter((test) => test.result().state === 'failed')
        .map((test) => ({ test: test.fullName, message: test.result().errors[0]?.message }))
      // Errors outside of tests: a missing import, a failed hook, a rejected promise that nobody awaits.
      const others = [
        ...(module?.errors() ?? []),
        ...unhandledErrors.filter(({ VITEST_TEST_PATH }) => VITEST_TEST_PATH === path),
      ]
      failures.push(...others.map(({ message }) => ({ test: 'outside of tests', message })))
      // The test process has crashed.
      if (!module || tests.some((test) => test.result().state === 'pending'))
        failures.push({ test: 'all tests', message: 'The file did not finish' })
      const passed = tests.filter((test) => test.result().state === 'passed').length
      return { path: relative('.', path), passed, failures }
    })
    writeFileSync(process.env.FILE_RESULTS, JSON.stringify(results))
  }
}
