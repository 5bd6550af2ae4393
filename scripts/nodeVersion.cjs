// Preloaded by the commands in package.json: older versions of Node cannot even parse the scripts.
const needed = process.env.npm_package_engines_node.replace('>=', '')
const own = process.versions.node
if (needed.localeCompare(own, 'en', { numeric: true }) > 0) {
  console.error(`This project needs Node ${needed} or newer. This is Node ${own}.`)
  process.exit(1)
}
